import type { ReactNode } from 'react'
import { StyleSheet, View } from 'react-native'
import { colors } from '@/ui/theme'

export function SettingsGroup({ label, children }: { label?: string; children: ReactNode }) {
  return (
    <View role={label ? 'group' : undefined} accessibilityLabel={label} style={styles.group}>
      {children}
    </View>
  )
}

const styles = StyleSheet.create({
  group: { borderRadius: 16, overflow: 'hidden', backgroundColor: colors.bgTertiary },
})
