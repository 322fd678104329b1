import { create } from 'zustand'
import { useCall } from '@/calls/callStore'
import { askService } from '@/core/service/askService'
import { registerSocketHandlers } from '@/core/service/socket'
import { followSession } from '@/core/session/followSession'
import { useChat } from '@/messaging/chats/chatStore'
import type { EventPayload } from '@/messaging/eventPayload'
import { monotonicNow } from '@/platform/device/monotonic'
import { vibrator } from '@/platform/device/vibrator'
import { playCue } from '@/platform/sound/cues'
import { cleanPokeText, foldPoke, pokeTargetOf, type PokeCard, type PokeResult } from './pokeRules'

const CUE_GAP_MS = 900
const BUZZ_MS = 60
const BUZZ_AGAIN_MS = 140

interface PokesState {
  cards: PokeCard[]
  dismiss: (key: string) => void
}

export const usePokes = create<PokesState>()((set) => ({
  cards: [],
  dismiss: (key) => set(({ cards }) => ({ cards: cards.filter((card) => card.key !== key) })),
}))

const myId = () => useChat.getState().user?.id

/** Never fails; `error` tells why a poke did not go through. */
export async function sendPoke(userId: number, text: string): Promise<PokeResult> {
  const target = pokeTargetOf(useCall.getState(), userId, myId())
  if (!target) return { ok: false, error: 'not_in_call' }
  const answer = await askService('call:poke', { ...target, userId, text: cleanPokeText(text) })
  return { ok: false, ...answer }
}

let lastCueAt = -Infinity

function nudge(): void {
  const now = monotonicNow()
  if (now - lastCueAt < CUE_GAP_MS) return
  lastCueAt = now
  vibrator.vibrate(BUZZ_MS)
  setTimeout(() => vibrator.vibrate(BUZZ_MS), BUZZ_AGAIN_MS)
  playCue('poke')
}

function onPoked(event: EventPayload<'call:poked'>): void {
  const { cards } = usePokes.getState()
  const folded = foldPoke(cards, event)
  if (folded === cards || event.from.id === myId()) return
  nudge()
  usePokes.setState({ cards: folded })
}

registerSocketHandlers({ 'call:poked': onPoked })
followSession({ end: () => usePokes.setState({ cards: [] }) })
