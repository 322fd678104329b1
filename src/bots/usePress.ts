import { useState } from 'react'
import { textOf } from '@/core/unknownValues'
import { t, type TextKey } from '@/i18n/text'
import type { Message } from '@/messaging/messages/records'
import { sessionToast } from '@/ui/toast/sessionToast'
import { useLatest } from '@/ui/useLatest'
import { pressButton } from './botCalls'

/** What is read of a message to draw a bot's part in it. */
export type BotMessage = Pick<Message, 'id' | 'channelId' | 'content' | 'meta'>

/** Bots answer only for what the service has stored in a channel. */
export const takesPresses = ({ id, channelId }: BotMessage): boolean => id > 0 && Number(channelId) > 0

export interface Presses {
  /** The id of the control whose press is on its way. */
  busy: string | null
  /** One at a time; true when the bot took it. */
  press: (customId: string, values?: string[]) => Promise<boolean>
}

/** The presses of one message. What they change comes back as a change of the message. */
export function usePress({ id, channelId, meta }: BotMessage, errorKey: (code: string) => TextKey): Presses {
  const [busy, setBusy] = useState<string | null>(null)
  const shown = useLatest(() => meta)
  const press = useLatest(async (customId: string, values?: string[]) => {
    if (busy !== null) return false
    setBusy(customId)
    const say = sessionToast()
    const call = { channelId: Number(channelId), messageId: id, customId }
    const before = shown()
    const { error } = await pressButton(values ? { ...call, values } : call)
    setBusy(null)
    // Only the answer was lost: told to try again, the user would undo what they see.
    if (error === 'timeout' && shown() !== before) return true
    if (error) say(t(errorKey(textOf(error))))
    return !error
  })
  return { busy, press }
}
