import { useMemo } from 'react'
import { createStore, type StoreApi } from 'zustand'
import type { AppCommand, BotCommandAnswer, ChannelApp } from '@/core/protocol'
import { textOf } from '@/core/unknownValues'
import { commandErrorKey, musicErrorKey, optionErrorKey } from '@/i18n/codeTexts'
import { t } from '@/i18n/text'
import { useChannels } from '@/messaging/channels/channelsStore'
import type { TextHook } from '@/ui/textHook'
import { toast } from '@/ui/toast'
import { runAppCommand, runMusicCommand } from '../botCalls'
import { useBots } from '../botsStore'
import { checkValues, type FormValue, type FormValues, type OptionFault } from './optionRules'
import { planRun, planSend, type SendPlan } from './sendPlanRules'
import { type AppMatch, readSlash, type SlashItem } from './slashRules'

export interface CommandFormState {
  /** Tells this opening from every other: late answers belong to the one that asked. */
  id: number
  app: ChannelApp
  cmd: AppCommand
  values: FormValues
  error: OptionFault | null
  /** The command is on its way. */
  busy: boolean
}

export interface SlashState {
  /** What stands in the composer. */
  text: string
  /** The commands were closed until the next "/". */
  dismissed: boolean
  /** The app whose command was picked. */
  chosen: number | null
  form: CommandFormState | null
}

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
  /** True when the text was a command, and is no message. */
  claim: (text: string) => boolean
  complete: (item: SlashItem) => void
  dismiss: () => void
  setValue: (name: string, value: FormValue | undefined) => void
  submitForm: () => Promise<void>
  closeForm: () => void
}

let openings = 0

function appRefusal({ error, option, why }: BotCommandAnswer, cmd: AppCommand): string {
  if (error !== 'bad_option') return t(commandErrorKey(textOf(error)))
  const name = cmd.options?.find((one) => one.name === option)?.name ?? textOf(option)
  return t(optionErrorKey(textOf(why)), { name })
}

export function createSlash(serverId: number, channelId: number): SlashController {
  const store = createStore<SlashState>(() => ({ text: '', dismissed: false, chosen: null, form: null }))
  const { getState: get, setState: set } = store
  let setText: ((text: string) => void) | null = null
  let takeKey: KeyTaker | null = null

  const stopTyping = () => useChannels.getState().setTyping(channelId, false)

  /** Tells why a command did not run, and gives it back to a composer that is still empty. */
  function refuse(reason: string, text: string): void {
    toast(reason)
    if (!get().text && !get().form) setText?.(text)
  }

  function openForm({ app, cmd }: AppMatch, values: FormValues): void {
    set({ form: { id: ++openings, app, cmd, values, error: null, busy: false }, dismissed: false })
  }

  function planOf(text: string): SendPlan {
    const { serverBots, channelApps } = useBots.getState()
    const music = serverBots[serverId]
    const { chosen } = get()
    const apps = channelApps[channelId] ?? []
    const offers = { music: music ?? [], apps, known: music !== undefined }
    const plan = planSend(text, { ...offers, chosen })
    // Another command may have been typed since the app was picked.
    return plan.kind === 'message' ? planSend(text, { ...offers, chosen: null }) : plan
  }

  function claim(text: string): boolean {
    const plan = planOf(text)
    switch (plan.kind) {
      case 'message':
        return false
      case 'absent':
        toast(t('music.notInServer'), '🎵')
        return true
      case 'musicNeedsArg':
        // The composer empties itself first.
        setTimeout(() => setText?.(`/${plan.cmd.name} `), 0)
        return true
      case 'music': {
        stopTyping()
        const { bot, cmd, args } = plan
        void runMusicCommand({ channelId, bot: bot.key, name: cmd.name, args }).then(({ error }) => {
          if (error) refuse(t(musicErrorKey(textOf(error))), text)
        })
        return true
      }
      case 'app': {
        stopTyping()
        if ('form' in plan) {
          openForm(plan, plan.form)
          return true
        }
        set({ chosen: null })
        const { app, cmd, run } = plan
        const options = Object.fromEntries(run)
        void runAppCommand({ channelId, app: app.id, name: cmd.name, options }).then((reply) => {
          if (reply.error) refuse(appRefusal(reply, cmd), text)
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
      openForm(item, 'run' in plan ? plan.run : plan.form)
      setText?.('')
      return
    }
    setText?.(`/${item.cmd.name} `)
  }

  async function submitForm(): Promise<void> {
    const { form } = get()
    if (!form || form.busy) return
    const { id, app, cmd, values } = form
    const checked = checkValues(cmd, values)
    if (!checked.ok) {
      set({ form: { ...form, error: checked } })
      return
    }
    set({ form: { ...form, error: null, busy: true } })
    const reply = await runAppCommand({ channelId, app: app.id, name: cmd.name, options: checked.options })
    const now = get().form
    if (now?.id !== id) return
    if (!reply.error) {
      closeForm()
    } else if (reply.error === 'bad_option') {
      const error = { error: textOf(reply.why), option: textOf(reply.option) }
      set({ form: { ...now, busy: false, error } })
    } else {
      toast(appRefusal(reply, cmd))
      set({ form: { ...now, busy: false } })
    }
  }

  const closeForm = () => set({ form: null, chosen: null })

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
    setValue(name, value) {
      const { form } = get()
      if (!form) return
      const values = new Map(form.values)
      if (value === undefined) values.delete(name)
      else values.set(name, value)
      set({ form: { ...form, values, error: null } })
    },
    submitForm,
    closeForm,
  }
}

/** One for as long as the channel stays the same. */
export const useSlash = (serverId: number, channelId: number): SlashController =>
  useMemo(() => createSlash(serverId, channelId), [serverId, channelId])
