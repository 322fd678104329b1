import { isRecord, recordOrNull } from '@/core/unknownValues'
import { shownText } from './botFields'
import { rowsOf } from './embeds/componentRules'
import { cardsOf } from './embeds/embedRules'
import type { BotMessage } from './usePress'

type WithMeta = Pick<BotMessage, 'meta'>

const CARD_LEAST = 200
const CARD_MOST = 440
/** The inner space of a bubble, and what an avatar takes beside it. */
const BUBBLE_SPACE = 24
const AVATAR_SPACE = 40

/** How wide a card stands in a bubble. */
export function botCardWidth(windowWidth: number, withAvatar: boolean): number {
  const room = Math.floor(windowWidth * 0.85) - BUBBLE_SPACE - (withAvatar ? AVATAR_SPACE : 0)
  return Math.min(CARD_MOST, Math.max(CARD_LEAST, room))
}

/** Who used which command. */
export function interactionOf({ meta }: WithMeta): { name: string; userName: string } | null {
  const interaction = recordOrNull(recordOrNull(meta)?.interaction)
  const name = shownText(interaction?.name)
  return name ? { name, userName: shownText(recordOrNull(interaction?.user)?.name) } : null
}

/** There is something to draw under the words of the message. */
export const hasBotParts = (message: WithMeta): boolean =>
  isRecord(message.meta) &&
  (isRecord(message.meta.bot) || cardsOf(message).length > 0 || rowsOf(message).length > 0)

/** The text only repeats the cards under it. */
export const hidesContent = (message: WithMeta): boolean =>
  Boolean(recordOrNull(message.meta)?.embedsFallback) && cardsOf(message).length > 0

export const botHidesText = (message: WithMeta): boolean =>
  isRecord(recordOrNull(message.meta)?.bot) || hidesContent(message)
