import { useMemo } from 'react'
import { createStore, type StoreApi } from 'zustand'
import { getSocket } from '@/core/service/socket'
import { sessionGuard } from '@/core/session/sessionGuard'
import { textOf } from '@/core/unknownValues'
import { musicErrorKey } from '@/i18n/codeTexts'
import { t } from '@/i18n/text'
import { useChannels } from '@/messaging/channels/channelsStore'
import { softKeyboard } from '@/platform/keyboard/softKeyboard'
import type { TextHook } from '@/ui/fields/textHook'
import { sessionToast } from '@/ui/toast/sessionToast'
import { toast } from '@/ui/toast/toast'
import { runAppCommand, runMusicCommand } from '../botCalls'
import { appRefusal, createFormActions } from './formActions'
import type { FormValue } from './optionRules'
import { planRun, type SendPlan } from './sendPlanRules'
import { argsOf, readSlash, type SlashItem } from './slashRules'
import type { SlashState } from './slashState'
import { isUndecided, planText, untilDecided } from './textPlans'

type KeyTaker = (key: string) => boolean

/** The commands of one channel: what a sent text means, and the form of an app's command. */
export interface SlashController {
  serverId: number
  channelId: number
  store: StoreApi<SlashState>
  textHook: TextHook
  /** The list of commands takes keys before the composer does. */
  bindKeys: (take: KeyTaker | null) => void
  /** What the text would do if it was sent now. */
  planOf: (text: string) => SendPlan
  /**
   * True when the text is no message of its screen's. One that nobody can tell from a command yet is held
   * back; `post` sends it if it is a message after all. `onReturn` hears that it stands in the composer again.
   */
  claim: (text: string, post: () => void, onReturn?: () => void) => boolean
  complete: (item: SlashItem) => void
  dismiss: () => void
  setValue: (name: string, value: FormValue | undefined) => void
  submitForm: () => Promise<void>
  closeForm: () => void
}

/** A text with the command that was picked for it. */
type Draft = Pick<SlashState, 'text' | 'picked'> & { onReturn?: () => void }

export function createSlash(serverId: number, channelId: number): SlashController {
  const store = createStore<SlashState>(() => ({ text: '', dismissed: false, picked: null, form: null }))
  const { getState: get, setState: set } = store
  let setText: ((text: string) => void) | null = null
  let takeKey: KeyTaker | null = null
  /** Nothing takes the place of what somebody is writing: these wait until the composer is free. */
  const returned: Draft[] = []

  const stopTyping = () => useChannels.getState().setTyping(channelId, false)

  function write({ text, picked, onReturn }: Draft): void {
    set({ picked })
    setText?.(text)
    onReturn?.()
  }

  function takeReturned(): void {
    if (get().text || get().form) return
    const draft = returned.shift()
    if (draft) write(draft)
  }

  function giveBack(draft: Draft): void {
    returned.push(draft)
    takeReturned()
  }

  /** For a text that stays in the composer, which empties itself first. */
  function keep(draft: Draft): void {
    setTimeout(() => (get().text ? giveBack : write)(draft), 0)
  }

  /** For the answer to a command: tells why it did not run, and gives it back. */
  function refusalOf(draft: Draft) {
    const say = sessionToast()
    return (reason: string) => {
      say(reason)
      giveBack(draft)
    }
  }

  const form = createFormActions(store, channelId, () => {
    // Whoever wrote in the form writes on below it; a keyboard that is down stays down.
    if (!softKeyboard.isUsed() || softKeyboard.isShown()) setText?.(get().text)
    takeReturned()
  })

  const place = { serverId, channelId }
  const planOf = (text: string) => planText(place, text, get().picked)

  async function holdBack(text: string, post: () => void, onReturn?: () => void): Promise<void> {
    const isCurrent = sessionGuard()
    await untilDecided(place)
    if (!isCurrent()) return
    const draft = { text, picked: null, onReturn }
    const plan = planText(place, text, null)
    // What may be a command is for nobody else to read.
    if (isUndecided(place, text, plan)) {
      toast(t(getSocket()?.connected ? 'music.err.timeout' : 'music.err.offline'))
      giveBack(draft)
    } else if (!run(plan, draft)) post()
  }

  function claim(text: string, post: () => void, onReturn?: () => void): boolean {
    const plan = planOf(text)
    if (!isUndecided(place, text, plan)) return run(plan, { text, picked: get().picked })
    void holdBack(text, post, onReturn)
    return true
  }

  function run(plan: SendPlan, draft: Draft): boolean {
    switch (plan.kind) {
      case 'message':
        return false
      case 'absent':
        toast(t('music.notInServer'), '🎵')
        return true
      case 'musicNeedsArg':
        keep({ text: `/${plan.cmd.name} `, picked: plan })
        return true
      case 'music': {
        stopTyping()
        const { bot, cmd, args } = plan
        const refuse = refusalOf(draft)
        void runMusicCommand({ channelId, bot: bot.key, name: cmd.name, args }).then(({ error }) => {
          if (error) refuse(t(musicErrorKey(textOf(error))))
        })
        return true
      }
      case 'app': {
        stopTyping()
        if ('form' in plan) {
          form.open(plan, plan.form)
          if (plan.left) keep({ text: plan.left, picked: null })
          return true
        }
        const { app, cmd } = plan
        const options = Object.fromEntries(plan.run)
        const refuse = refusalOf(draft)
        void runAppCommand({ channelId, app: app.id, name: cmd.name, options }).then((reply) => {
          if (reply.error) refuse(appRefusal(reply, cmd))
        })
        return true
      }
    }
  }

  function complete(item: SlashItem): void {
    const { text, picked } = get()
    const reading = readSlash(text)
    if (item.kind === 'choice') {
      write({ text: `/${picked?.cmd.name ?? reading?.name ?? ''} ${item.choice.value}`, picked })
    } else if ('app' in item && item.cmd.options?.length) {
      const plan = planRun(item.cmd, reading?.rest ?? '')
      form.open(item, 'run' in plan ? plan.run : plan.form)
      setText?.('left' in plan ? plan.left : '')
    } else {
      write({ text: `/${item.cmd.name} `, picked: item.kind === 'absent' ? null : item })
    }
  }

  return {
    serverId,
    channelId,
    store,
    textHook: {
      onText(text) {
        const { text: before, picked, dismissed } = get()
        if (text === before) return
        const isMeant = picked !== null && argsOf(picked, text) !== null
        set({ text, picked: isMeant ? picked : null, dismissed: dismissed && text.startsWith('/') })
        // The composer has to finish emptying itself.
        if (!text) setTimeout(takeReturned, 0)
      },
      bind: (setter) => (setText = setter),
      onKey: (key) => takeKey?.(key) ?? false,
    },
    bindKeys: (take) => (takeKey = take),
    planOf,
    claim,
    complete,
    dismiss: () => set({ dismissed: true }),
    setValue: form.setValue,
    submitForm: form.submit,
    closeForm: form.close,
  }
}

/** One for as long as the channel stays the same. */
export const useSlash = (serverId: number, channelId: number): SlashController =>
  useMemo(() => createSlash(serverId, channelId), [serverId, channelId])
