import { type ReactNode, useLayoutEffect } from 'react'
import { create } from 'zustand'

const useCard = create<{ card: ReactNode }>(() => ({ card: null }))

/** Draws its one card in whichever window lies on top: sheets and dialogs cover all that a screen draws. */
export function OnTop({ children }: { children: ReactNode }) {
  useLayoutEffect(() => useCard.setState({ card: children }), [children])
  useLayoutEffect(() => () => useCard.setState({ card: null }), [])
  return null
}

export const TopCard = () => useCard(({ card }) => card)
