import type { StoreApi } from 'zustand'
import type { AppCommand, BotCommandAnswer } from '@/core/protocol'
import { textOf } from '@/core/unknownValues'
import { commandErrorKey, optionErrorKey } from '@/i18n/codeTexts'
import { t } from '@/i18n/text'
import { sessionToast } from '@/ui/toast/sessionToast'
import { runAppCommand } from '../botCalls'
import { shownText } from '../botFields'
import { checkValues, type FormValue, type FormValues } from './optionRules'
import type { AppMatch } from './slashRules'
import type { SlashState } from './slashState'

let openings = 0

/** Why an app's command did not run. */
export function appRefusal({ error, option, why }: BotCommandAnswer, cmd: AppCommand): string {
  if (error !== 'bad_option') return t(commandErrorKey(textOf(error)))
  const name = cmd.options?.find((one) => one.name === option)?.name ?? option
  return t(optionErrorKey(textOf(why)), { name: shownText(name) })
}

/** What the form of an app's command can do. `onClose` hears that it goes. */
export function createFormActions(store: StoreApi<SlashState>, channelId: number, onClose: () => void) {
  const { getState: get, setState: set } = store

  function close(): void {
    set({ form: null })
    onClose()
  }

  async function submit(): Promise<void> {
    const { form } = get()
    if (!form || form.busy) return
    const { id, app, cmd, values } = form
    const checked = checkValues(cmd, values)
    if (!checked.ok) {
      set({ form: { ...form, error: checked } })
      return
    }
    set({ form: { ...form, error: null, busy: true } })
    const say = sessionToast()
    const reply = await runAppCommand({ channelId, app: app.id, name: cmd.name, options: checked.options })
    const now = get().form
    if (now?.id !== id) return
    if (!reply.error) return close()
    const field = reply.error === 'bad_option' && cmd.options?.find(({ name }) => name === reply.option)
    if (!field) say(appRefusal(reply, cmd))
    set({
      form: { ...now, busy: false, error: field ? { error: textOf(reply.why), option: field.name } : null },
    })
  }

  return {
    open({ app, cmd }: AppMatch, values: FormValues): void {
      set({ form: { id: ++openings, app, cmd, values, error: null, busy: false }, dismissed: false })
    },
    setValue(name: string, value: FormValue | undefined): void {
      const { form } = get()
      if (!form) return
      const values = new Map(form.values)
      if (value === undefined) values.delete(name)
      else values.set(name, value)
      set({ form: { ...form, values, error: null } })
    },
    submit,
    close,
  }
}
