import { useCall, voiceChannelOf } from '@/calls/callStore'
import type { BotCommandAnswer, BotComponentCall } from '@/core/protocol'
import { askService } from '@/core/service/askService'
import { getSocket, registerSocketHandlers } from '@/core/service/socket'
import { followSession } from '@/core/session/followSession'
import { textOf } from '@/core/unknownValues'
import { getLang } from '@/i18n/langState'
import { records, shownText } from './botFields'
import type { SlashChoice } from './slash/slashRules'

const SUGGEST_MS = 4000

// An answer without an `error` is a success.

/** Where the user listens: a music bot plays there. */
const voiceChannelId = () => voiceChannelOf(useCall.getState())

export function runMusicCommand(run: { channelId: number; bot: string; name: string; args: string }) {
  return askService('bot:command', { ...run, lang: getLang(), voiceChannelId: voiceChannelId() })
}

export function runAppCommand(run: {
  channelId: number
  app: number
  name: string
  options: Record<string, string | number | boolean>
}) {
  return askService('bot:command', { ...run, lang: getLang() })
}

/** `values` are the picks of a menu; a button has none. */
export function pressButton(
  press: Pick<BotComponentCall, 'channelId' | 'messageId' | 'customId' | 'values'>,
): Promise<BotCommandAnswer> {
  const call = { ...press, lang: getLang(), voiceChannelId: voiceChannelId() }
  return askService('bot:component', call)
}

const waiting = new Map<string, (choices: SlashChoice[]) => void>()
let asked = 0

/** What the argument of a music command may become; an empty list when nothing comes in time. */
export function suggest(wanted: { channelId: number; name: string; value: string }): Promise<SlashChoice[]> {
  const socket = getSocket()
  if (!socket?.connected) return Promise.resolve([])
  const reqId = `a${++asked}`
  return new Promise((resolve) => {
    const timer = setTimeout(() => answer([]), SUGGEST_MS)
    const answer = (choices: SlashChoice[]) => {
      clearTimeout(timer)
      waiting.delete(reqId)
      resolve(choices)
    }
    waiting.set(reqId, answer)
    socket.emit('bot:autocomplete', { ...wanted, reqId })
  })
}

registerSocketHandlers({
  'bot:autocomplete': ({ reqId, choices }) => {
    const read = records(choices).map(({ name, value }) => ({ name: shownText(name), value: textOf(value) }))
    waiting.get(String(reqId))?.(read.filter(({ name, value }) => name && value))
  },
})
followSession({
  end() {
    for (const answer of waiting.values()) answer([])
  },
})
