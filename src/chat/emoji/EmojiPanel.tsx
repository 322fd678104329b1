import { memo, useState } from 'react'
import { StyleSheet, useWindowDimensions, View } from 'react-native'
import { GifPane } from '@/chat/gifs/GifPane'
import { gifKindOf, panelCategories, type PanelCategory } from '@/chat/gifs/gifPaneRules'
import type { GifItem } from '@/core/protocol'
import { t } from '@/i18n/text'
import { PressScale } from '@/ui/motion/PressScale'
import { AppText } from '@/ui/text/AppText'
import { colors, fonts, textStyles } from '@/ui/theme'
import { EmojiPage } from './EmojiPage'

const LABELS = {
  emoji: 'chat.panelEmoji',
  stickers: 'chat.panelStickers',
  gifs: 'chat.panelGifs',
} as const

/** Where the user was last, in whatever chat. */
let lastCategory: PanelCategory = 'emoji'

interface EmojiPanelProps {
  height: number
  onPick: (emoji: string) => void
  onBackspace: () => void
  /** Without it there are emoji only. */
  onGif?: (item: GifItem) => void
  disabled?: boolean
}

/** Takes the place of the keyboard. */
export const EmojiPanel = memo(function EmojiPanel(props: EmojiPanelProps) {
  const { height, onPick, onBackspace, onGif, disabled = false } = props
  const { width } = useWindowDimensions()
  const [chosen, setChosen] = useState(lastCategory)
  const categories = panelCategories(onGif !== undefined)
  const category = categories.includes(chosen) ? chosen : 'emoji'
  const choose = (next: PanelCategory) => {
    lastCategory = next
    setChosen(next)
  }
  return (
    <View
      testID="emoji-panel"
      pointerEvents={disabled ? 'none' : 'auto'}
      style={[styles.panel, { height }, disabled && styles.disabled]}
    >
      {category !== 'emoji' && onGif ? (
        <GifPane key={category} kind={gifKindOf(category)} width={width} onPick={onGif} />
      ) : (
        <EmojiPage onPick={onPick} onBackspace={onBackspace} />
      )}
      {categories.length > 1 && (
        <View accessibilityRole="tablist" style={styles.bar}>
          {categories.map((one) => (
            <CategoryTab
              key={one}
              label={t(LABELS[one])}
              selected={one === category}
              onPress={() => choose(one)}
            />
          ))}
        </View>
      )}
    </View>
  )
})

interface CategoryTabProps {
  label: string
  selected: boolean
  onPress: () => void
}

const CategoryTab = ({ label, selected, onPress }: CategoryTabProps) => (
  <PressScale
    role="tab"
    aria-label={label}
    aria-selected={selected}
    onPress={onPress}
    style={[styles.tab, selected && styles.selected]}
  >
    <AppText
      numberOfLines={1}
      maxFontSizeMultiplier={1.2}
      style={[styles.label, selected && styles.selectedLabel]}
    >
      {label}
    </AppText>
  </PressScale>
)

const styles = StyleSheet.create({
  panel: { backgroundColor: colors.bgSecondary },
  disabled: { opacity: 0.45 },
  bar: {
    height: 44,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 6,
    borderTopWidth: 1,
    borderTopColor: colors.borderSubtle,
  },
  tab: { height: 30, justifyContent: 'center', paddingHorizontal: 16, borderRadius: 15 },
  selected: { backgroundColor: colors.accentSoft },
  label: { ...textStyles.note, fontFamily: fonts.semibold, color: colors.textMuted },
  selectedLabel: { color: colors.accent },
})
