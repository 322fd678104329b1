import { useState } from 'react'
import { Pressable, StyleSheet, Text, View } from 'react-native'
import { RollingNumber } from '@/chat/RollingNumber'
import { absoluteUrl } from '@/core/service/serviceAddress'
import { localDigits, t } from '@/i18n/text'
import { serverEmojiOf, serverEmojiPath } from '@/messaging/messages/reactionRules'
import { Picture } from '@/platform/views/Picture'
import { popIn, popOut } from '@/ui/motion/chatAnim'
import { rowLayout } from '@/ui/motion/layoutMotion'
import { useReduceMotion } from '@/ui/motion/motion'
import { Moving } from '@/ui/motion/Moving'
import { PressScale } from '@/ui/motion/PressScale'
import { accentA, colors, fonts, textStyles } from '@/ui/theme'
import type { TallyItem } from './reactionTally'

function ReactionGlyph({ emoji }: { emoji: string }) {
  const own = serverEmojiOf(emoji)
  const uri = own && absoluteUrl(serverEmojiPath(own.id))
  if (!uri) return <Text style={styles.glyph}>{emoji}</Text>
  return (
    <View style={styles.image}>
      <Picture uri={uri} fit="contain" />
    </View>
  )
}

const summaryOf = (tally: readonly TallyItem[]) =>
  tally.map(({ emoji, n, mine }) => `${emoji}:${n}:${Number(mine)}`).join('|')

interface ReactionChipsProps {
  tally: TallyItem[]
  isOwn: boolean
  disabled: boolean
  onToggle?: (emoji: string) => void
}

/** Plain until their first change, so that a long list holds no animated parts for reactions of old. */
export function ReactionChips({ tally, isOwn, disabled, onToggle }: ReactionChipsProps) {
  const summary = summaryOf(tally)
  const [first] = useState(() => ({ summary, emojis: new Set(tally.map((item) => item.emoji)) }))
  const [moves, setMoves] = useState(false)
  if (!moves && summary !== first.summary) setMoves(true)

  const chips = tally.map((item) => {
    const own = serverEmojiOf(item.emoji)
    const props = {
      disabled: disabled || !onToggle,
      onPress: () => onToggle?.(item.emoji),
      role: 'checkbox' as const,
      accessibilityLabel: `${t('chat.react')} ${own ? `:${own.name}:` : item.emoji}`,
      'aria-checked': item.mine,
    }
    return moves ? (
      <MovingChip key={item.emoji} item={item} isNew={!first.emojis.has(item.emoji)} {...props} />
    ) : (
      <Pressable
        key={item.emoji}
        {...props}
        style={({ pressed }) => [styles.chip, item.mine && styles.mine, pressed && styles.pressed]}
      >
        <ReactionGlyph emoji={item.emoji} />
        {item.n > 0 && (
          <Text allowFontScaling={false} style={styles.count}>
            {localDigits(item.n)}
          </Text>
        )}
      </Pressable>
    )
  })
  return <View style={[styles.chips, isOwn && styles.ownChips]}>{chips}</View>
}

type MovingChipProps = { item: TallyItem; isNew: boolean } & Pick<
  React.ComponentProps<typeof PressScale>,
  'disabled' | 'onPress' | 'role' | 'accessibilityLabel' | 'aria-checked'
>

function MovingChip({ item, isNew, ...press }: MovingChipProps) {
  const layout = useReduceMotion() ? undefined : rowLayout
  return (
    <Moving entering={isNew ? popIn : undefined} exiting={popOut} layout={layout}>
      <PressScale {...press} scaleTo={0.9} style={[styles.chip, item.mine && styles.mine]}>
        <ReactionGlyph emoji={item.emoji} />
        {item.n > 0 && <RollingNumber value={item.n} lineHeight={16} fixed style={styles.count} />}
      </PressScale>
    </Moving>
  )
}

const styles = StyleSheet.create({
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: 4, marginTop: 4 },
  ownChips: { justifyContent: 'flex-end' },
  chip: {
    height: 26,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    paddingHorizontal: 8,
    borderWidth: 1,
    borderColor: colors.borderSubtle,
    borderRadius: 13,
    backgroundColor: colors.bgTertiary,
  },
  mine: { borderColor: accentA(0.4), backgroundColor: accentA(0.2) },
  pressed: { opacity: 0.6 },
  glyph: { fontSize: 13 },
  image: { width: 16, height: 16 },
  count: { ...textStyles.tiny, fontFamily: fonts.semibold, color: colors.textSecondary },
})
