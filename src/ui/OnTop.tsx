import { type ReactNode, useLayoutEffect } from 'react'
import { StyleSheet, View } from 'react-native'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { create } from 'zustand'
import { useMeasured } from './useMeasured'

const MARGIN = 12

interface TopState {
  card: ReactNode
  height: number
}

const useCard = create<TopState>(() => ({ card: null, height: 0 }))

/** Draws its one card in whichever window lies on top: sheets and dialogs cover all that a screen draws. */
export function OnTop({ children }: { children: ReactNode }) {
  useLayoutEffect(() => useCard.setState({ card: children }), [children])
  useLayoutEffect(() => () => useCard.setState({ card: null }), [])
  return null
}

const roomOf = ({ card, height }: TopState): number => (card ? MARGIN + height : 0)

/** How far down the card reaches; what else stands at the top gives way. */
export const topCardRoom = (): number => roomOf(useCard.getState())
export const useTopCardRoom = (): number => useCard(roomOf)

export function TopCard() {
  const { top } = useSafeAreaInsets()
  const card = useCard((state) => state.card)
  const measured = useMeasured(({ height }) => useCard.setState({ height }))
  if (!card) return null
  return (
    <View {...measured} pointerEvents="box-none" style={[styles.place, { top: top + MARGIN }]}>
      {card}
    </View>
  )
}

const styles = StyleSheet.create({
  place: { position: 'absolute', left: MARGIN, right: MARGIN },
})
