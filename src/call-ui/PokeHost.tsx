import { usePathname } from 'expo-router'
import { StyleSheet, View } from 'react-native'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { pokesWait } from '@/messaging/people/pokeRules'
import { usePokes } from '@/messaging/people/pokes'
import { useTopCardRoom } from '@/ui/OnTop'
import { useToast } from '@/ui/toast/toast'
import { PokeCardView } from './PokeCardView'

/** A toast would cover the name of whoever poked. */
const TOAST_ROOM = 56

/** The pokes that came, over every screen, each until it is dismissed. */
export function PokeHost() {
  const { top } = useSafeAreaInsets()
  const cards = usePokes((state) => state.cards)
  const isWaiting = pokesWait(usePathname())
  const isToastAbove = useToast(({ message }) => Boolean(message))
  const above = (isToastAbove ? TOAST_ROOM : 0) + useTopCardRoom()
  return (
    <View style={[styles.column, { top: top + 8, paddingTop: above }]} pointerEvents="box-none">
      {!isWaiting && cards.map((card) => <PokeCardView key={card.key} card={card} />)}
    </View>
  )
}

const styles = StyleSheet.create({
  column: { position: 'absolute', left: 12, right: 12, gap: 8, alignItems: 'center' },
})
