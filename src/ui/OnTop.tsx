import { type ReactNode, useLayoutEffect } from 'react'
import { create } from 'zustand'

/** How far down the card reaches, the space below it included; what else stands at the top gives way. */
export const TOP_CARD_ROOM = 118

const useCard = create<{ card: ReactNode }>(() => ({ card: null }))

/** Draws its one card in whichever window lies on top: sheets and dialogs cover all that a screen draws. */
export function OnTop({ children }: { children: ReactNode }) {
  useLayoutEffect(() => useCard.setState({ card: children }), [children])
  useLayoutEffect(() => () => useCard.setState({ card: null }), [])
  return null
}

export const topCardRoom = (): number => (useCard.getState().card ? TOP_CARD_ROOM : 0)

export const TopCard = () => useCard(({ card }) => card)
