import { StyleSheet, View } from 'react-native'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { PageHeader } from './PageHeader'
import { colors } from './theme'

/** Stands where a screen is still missing: says which one, and leads back. */
export function UnbuiltScreen({ title }: { title: string }) {
  const insets = useSafeAreaInsets()
  return (
    <View style={[styles.screen, { paddingTop: insets.top }]}>
      <PageHeader title={title} />
    </View>
  )
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: colors.bgPrimary },
})
