import { useMemo } from 'react'
import { createStore, type StoreApi } from 'zustand'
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
import { readSlash, type SlashItem } from './slashRules'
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
   * back; `post` sends it if it is a message after all.
   */
  claim: (text: string, post: () => void) => boolean
  complete: (item: SlashItem) => void
  dismiss: () => void
  setValue: (name: string, value: FormValue | undefined) => void
  submitForm: () => Promise<void>
  closeForm: () => void
}

export function createSlash(serverId: number, channelId: number): SlashController {
  const store = createStore<SlashState>(() => ({ text: '', dismissed: false, chosen: null, form: null }))
  const { getState: get, setState: set } = store
  let setText: ((text: string) => void) | null = null
  let takeKey: KeyTaker | null = null

  const stopTyping = () => useChannels.getState().setTyping(channelId, false)

  /** Nothing takes the place of what somebody is writing by now. */
  function giveBack(text: string): void {
    if (!get().text) setText?.(text)
  }

  /** For the answer to a command: tells why it did not run, and gives it back. */
  function refusalOf(text: string) {
    const say = sessionToast()
    return (reason: string) => {
      say(reason)
      if (!get().form) giveBack(text)
    }
  }

  const form = createFormActions(store, channelId, () => {
    // Whoever wrote in the form writes on below it; a keyboard that is down stays down.
    if (!softKeyboard.isUsed() || softKeyboard.isShown()) setText?.(get().text)
  })

  const place = { serverId, channelId }
  const planOf = (text: string) => planText(place, text, get().chosen)

  async function holdBack(text: string, post: () => void): Promise<void> {
    const isCurrent = sessionGuard()
    await untilDecided(place)
    if (isCurrent() && !run(planOf(text), text)) post()
  }

  function claim(text: string, post: () => void): boolean {
    const plan = planOf(text)
    if (!isUndecided(place, text, plan)) return run(plan, text)
    void holdBack(text, post)
    return true
  }

  function run(plan: SendPlan, text: string): boolean {
    switch (plan.kind) {
      case 'message':
        return false
      case 'absent':
        toast(t('music.notInServer'), '🎵')
        return true
      case 'musicNeedsArg':
        // The composer empties itself first.
        setTimeout(() => giveBack(`/${plan.cmd.name} `), 0)
        return true
      case 'music': {
        stopTyping()
        const { bot, cmd, args } = plan
        const refuse = refusalOf(text)
        void runMusicCommand({ channelId, bot: bot.key, name: cmd.name, args }).then(({ error }) => {
          if (error) refuse(t(musicErrorKey(textOf(error))))
        })
        return true
      }
      case 'app': {
        stopTyping()
        if ('form' in plan) {
          form.open(plan, plan.form)
          // Words that found no field stay in the composer, once it has emptied itself.
          if (plan.left) setTimeout(() => giveBack(plan.left), 0)
          return true
        }
        set({ chosen: null })
        const { app, cmd } = plan
        const options = Object.fromEntries(plan.run)
        const refuse = refusalOf(text)
        void runAppCommand({ channelId, app: app.id, name: cmd.name, options }).then((reply) => {
          if (reply.error) refuse(appRefusal(reply, cmd))
        })
        return true
      }
    }
  }

  function complete(item: SlashItem): void {
    const reading = readSlash(get().text)
    if (item.kind === 'choice') {
      setText?.(`/${reading?.name ?? ''} ${item.choice.value}`)
      return
    }
    if (item.kind === 'app') set({ chosen: item.app.id })
    if ((item.kind === 'app' && item.cmd.options?.length) || item.kind === 'appform') {
      const plan = planRun(item.cmd, reading?.rest ?? '')
      form.open(item, 'run' in plan ? plan.run : plan.form)
      setText?.('left' in plan ? plan.left : '')
      return
    }
    setText?.(`/${item.cmd.name} `)
  }

  return {
    serverId,
    channelId,
    store,
    textHook: {
      onText(text) {
        if (text === get().text) return
        set(text.startsWith('/') ? { text } : { text, dismissed: false, chosen: null })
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
