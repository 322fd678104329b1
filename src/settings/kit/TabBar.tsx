import { StyleSheet, View } from 'react-native'
import { PressScale } from '@/ui/motion/PressScale'
import { AppText } from '@/ui/text/AppText'
import { readingRow } from '@/ui/text/readingRow'
import { colors, fonts, textStyles } from '@/ui/theme'

interface TabBarProps<Value extends string> {
  value: Value
  tabs: readonly { value: Value; label: string }[]
  disabled?: boolean
  onChange: (value: Value) => void
}

export function TabBar<Value extends string>({ value, tabs, disabled, onChange }: TabBarProps<Value>) {
  return (
    <View accessibilityRole="tablist" style={[styles.tabs, readingRow()]}>
      {tabs.map((tab) => {
        const isOpen = tab.value === value
        return (
          <PressScale
            key={tab.value}
            accessibilityRole="tab"
            aria-selected={isOpen}
            disabled={disabled}
            onPress={() => onChange(tab.value)}
            style={[styles.tab, isOpen && styles.open]}
          >
            <AppText style={[styles.label, isOpen && styles.openLabel]}>{tab.label}</AppText>
          </PressScale>
        )
      })}
    </View>
  )
}

const styles = StyleSheet.create({
  tabs: { gap: 6, padding: 4, borderRadius: 14, backgroundColor: colors.bgSecondary },
  tab: { flex: 1, height: 38, alignItems: 'center', justifyContent: 'center', borderRadius: 11 },
  open: { backgroundColor: colors.bgTertiary },
  label: { ...textStyles.note, fontFamily: fonts.medium, color: colors.textMuted },
  openLabel: { color: colors.textHeading },
})
