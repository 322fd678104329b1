import { usePathname } from 'expo-router'
import { StyleSheet, View } from 'react-native'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { pokesWait } from '@/messaging/people/pokeRules'
import { usePokes } from '@/messaging/people/pokes'
import { PokeCardView } from './PokeCardView'

/** The pokes that came, over every screen, each until it is dismissed. */
export function PokeHost() {
  const { top } = useSafeAreaInsets()
  const cards = usePokes((state) => state.cards)
  const isWaiting = pokesWait(usePathname())
  return (
    <View style={[styles.column, { top: top + 8 }]} pointerEvents="box-none">
      {!isWaiting && cards.map((card) => <PokeCardView key={card.key} card={card} />)}
    </View>
  )
}

const styles = StyleSheet.create({
  column: { position: 'absolute', left: 12, right: 12, gap: 8, alignItems: 'center' },
})
