import { memo } from 'react'
import { Pressable, StyleSheet, View } from 'react-native'
import Animated from 'react-native-reanimated'
import { type ChatFolder, FOLDER_KEYS } from '@/i18n/listTexts'
import { t } from '@/i18n/text'
import { useSelector } from '@/ui/motion/useSelector'
import { OneLine } from '@/ui/text/OneLine'
import { colors, fonts, textStyles } from '@/ui/theme'

const FOLDERS = Object.keys(FOLDER_KEYS) as ChatFolder[]

interface FolderTabsProps {
  folder: ChatFolder
  onChoose: (folder: ChatFolder) => void
}

export const FolderTabs = memo(function FolderTabs({ folder, onChoose }: FolderTabsProps) {
  const bar = useSelector(folder, { mode: 'center', barWidth: 18 })
  return (
    <View role="tablist" style={styles.row}>
      {FOLDERS.map((one) => (
        <Pressable
          key={one}
          role="tab"
          aria-selected={one === folder}
          onPress={() => onChoose(one)}
          onLayout={bar.onLayoutFor(one)}
          style={styles.tab}
        >
          <OneLine style={[styles.label, one === folder && styles.chosen]}>{t(FOLDER_KEYS[one])}</OneLine>
        </Pressable>
      ))}
      <Animated.View key={bar.key} style={[styles.bar, bar.style]} pointerEvents="none" />
    </View>
  )
})

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    height: 40,
    marginHorizontal: 14,
    marginBottom: 4,
  },
  tab: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  label: { ...textStyles.note, fontFamily: fonts.medium, color: colors.textSecondary },
  chosen: { color: colors.accent, fontFamily: fonts.bold },
  bar: {
    position: 'absolute',
    left: 0,
    bottom: 0,
    height: 3,
    borderRadius: 2,
    backgroundColor: colors.accent,
  },
})
