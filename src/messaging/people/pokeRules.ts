import { type CallParticipant, type CallScope, LIMITS } from '@/core/protocol'
import { serviceNow } from '@/core/serviceTime'
import { firstCharacters, singleSpaced } from '@/core/textCut'
import { readId, textOf, textOrNull } from '@/core/unknownValues'
import { codeKey, POKE_ERRORS } from '@/i18n/codeTexts'
import type { TextKey } from '@/i18n/text'
import type { EventPayload } from '@/messaging/eventPayload'
import { UNSEEN } from '@/messaging/textMarks'

type PokeEvent = EventPayload<'call:poked'>

/** The pokes of one sender. */
export interface PokeCard {
  /** New with every poke. */
  key: string
  fromId: number
  name: string
  avatar: string | null
  text: string
  /** Epoch ms. */
  at: number
  count: number
}

export interface PokeResult {
  ok: boolean
  error?: string
}

/** In code points. */
export const POKE_TEXT_MAX = LIMITS.poke
export const MAX_CARDS = 4

export function cleanPokeText(text: unknown): string {
  if (typeof text !== 'string') return ''
  const line = singleSpaced(text.replace(UNSEEN, ' '))
  return firstCharacters(line, POKE_TEXT_MAX).trim()
}

interface CallNow {
  phase: string
  call: { scope: CallScope; id: number } | null
  participants: Pick<CallParticipant, 'userId' | 'ringing'>[]
}

/** The running call in which the person can be poked. */
export function pokeTargetOf(
  { phase, call, participants }: CallNow,
  userId: unknown,
  myId: number | null | undefined,
): { scope: CallScope; id: number } | null {
  const id = readId(userId)
  if (phase !== 'active' || !readId(call?.id) || !call || !id || id === myId) return null
  const isThere = participants.some((person) => person.userId === id && !person.ringing)
  return isThere ? { scope: call.scope, id: call.id } : null
}

/** One card for each sender, the newest last. */
export function foldPoke(cards: PokeCard[], event: Partial<PokeEvent>, now = serviceNow()): PokeCard[] {
  const fromId = readId(event.from?.id)
  if (!fromId) return cards
  const held = cards.find((card) => card.fromId === fromId)
  const at = typeof event.at === 'number' && event.at ? event.at : now
  const card: PokeCard = {
    key: `${fromId}:${at}`,
    fromId,
    name: textOf(event.from?.name),
    avatar: textOrNull(event.from?.avatar),
    text: cleanPokeText(event.text) || held?.text || '',
    at,
    count: (held?.count ?? 0) + 1,
  }
  return [...cards.filter((other) => other !== held), card].slice(-MAX_CARDS)
}

export const pokeFailureKey = ({ error }: PokeResult): TextKey => codeKey(POKE_ERRORS, error, 'poke.failed')

/** The games have the screen to themselves. */
export function pokesWait(path: string): boolean {
  return path === '/games' || path === '/games/'
}
