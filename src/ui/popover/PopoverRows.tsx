import { LegendList } from '@legendapp/list/react-native'
import type { ReactNode } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import Animated, { type SharedValue, useAnimatedStyle } from 'react-native-reanimated'
import { writtenDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { fastListProps } from '@/platform/views/fastListProps'
import { Icon } from '@/ui/Icon'
import { curve } from '@/ui/motion/motion'
import { staggerProgress } from '@/ui/motion/motionRules'
import { PressRow } from '@/ui/PressRow'
import { OneLine } from '@/ui/text/OneLine'
import { textAt } from '@/ui/text/textAt'
import { colors, fonts, ofSize, textStyles } from '@/ui/theme'
import type { PopoverItem } from './popoverTypes'

const ROW_MS = 180
const ROW_SHIFT = 6
const ROW_HEIGHT = 44

/** The clock of the rows' entrance; `elapsed` runs to `total`. */
export interface RowClock {
  elapsed: SharedValue<number>
  total: SharedValue<number>
  /** Rows come from the anchor's side. */
  fromBelow: boolean
}

function RowEntrance({ index, clock, children }: { index: number; clock: RowClock; children: ReactNode }) {
  const { elapsed, total, fromBelow } = clock
  const style = useAnimatedStyle(() => {
    // Rows that come later than the entrance are simply there.
    const over = elapsed.get() >= total.get()
    const shown = over ? 1 : curve.decel(staggerProgress(elapsed.get(), index, ROW_MS))
    return {
      opacity: shown,
      transform: [{ translateY: (1 - shown) * (fromBelow ? ROW_SHIFT : -ROW_SHIFT) }],
    }
  })
  return <Animated.View style={style}>{children}</Animated.View>
}

const reading = (text: string) => textAt('left', writtenDir(text))

function MenuRow({ item, onPress }: { item: PopoverItem; onPress: () => void }) {
  const { label, hint, icon, disabled = false, danger = false, done, checked, submenu, lines } = item
  const iconColor = danger ? colors.danger : colors.textSecondary
  const labelStyle = [
    styles.label,
    reading(label),
    danger && { color: colors.danger },
    done && { color: colors.accent },
  ]
  return (
    <PressRow
      role="menuitem"
      aria-label={[label, hint].filter(Boolean).join(t('bots.listJoiner'))}
      aria-disabled={disabled}
      aria-checked={checked}
      disabled={disabled}
      onPress={onPress}
      danger={danger}
      style={[styles.row, disabled && styles.disabled]}
    >
      {icon ? <View style={styles.icon}>{typeof icon === 'function' ? icon(iconColor) : icon}</View> : null}
      <View style={styles.texts}>
        {lines === 1 ? (
          <OneLine style={labelStyle}>{label}</OneLine>
        ) : (
          <Text numberOfLines={lines} style={labelStyle}>
            {label}
          </Text>
        )}
        {hint ? <Text style={[styles.hint, reading(hint)]}>{hint}</Text> : null}
      </View>
      {checked ? (
        <Icon name="check" size={18} color={colors.accent} />
      ) : submenu ? (
        <Icon name="chevron-right" size={18} color={colors.textMuted} />
      ) : null}
    </PressRow>
  )
}

interface MenuRowsProps {
  items: readonly PopoverItem[]
  clock: RowClock
  onPick: (item: PopoverItem) => void
}

const keyOf = ({ key, label }: PopoverItem, index: number) => key ?? `${index}:${label}`

export function MenuRows({ items, clock, onPick }: MenuRowsProps) {
  return items.map((item, index) => (
    <RowEntrance key={keyOf(item, index)} index={index} clock={clock}>
      <MenuRow item={item} onPress={() => onPick(item)} />
    </RowEntrance>
  ))
}

/** More rows than any screen holds: only those near the shown ones are drawn. */
export const isLongMenu = (items: readonly PopoverItem[] = []): boolean => items.length > 80

/** Opens at what is chosen, which may lie many screens down. */
export function LongMenuRows({ items, clock, onPick }: MenuRowsProps) {
  const chosen = items.findIndex(({ checked }) => checked)
  return (
    <LegendList
      style={styles.list}
      data={items}
      keyExtractor={keyOf}
      renderItem={({ item, index }) => (
        <RowEntrance index={index} clock={clock}>
          <MenuRow item={item} onPress={() => onPick(item)} />
        </RowEntrance>
      )}
      estimatedItemSize={ROW_HEIGHT}
      initialScrollIndex={chosen < 0 ? undefined : { index: chosen, viewPosition: 0.5 }}
      {...fastListProps({ overScrollMode: 'never', keyboardShouldPersistTaps: 'handled' })}
    />
  )
}

export function BackRow({ title, onPress }: { title?: string; onPress: () => void }) {
  const text = title ?? t('common.back')
  return (
    <PressRow
      accessibilityRole="button"
      accessibilityLabel={t('common.back')}
      onPress={onPress}
      style={[styles.row, styles.backRow]}
    >
      <Icon name="chevron-left" size={18} color={colors.textSecondary} />
      <OneLine style={[styles.title, textAt('left', writtenDir(text))]}>{text}</OneLine>
    </PressRow>
  )
}

const styles = StyleSheet.create({
  list: { flex: 1 },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    minHeight: ROW_HEIGHT,
    gap: 12,
    paddingHorizontal: 12,
    paddingVertical: 8,
    borderRadius: 9,
    overflow: 'hidden',
  },
  disabled: { opacity: 0.45 },
  icon: { width: 20, alignItems: 'center' },
  texts: { flex: 1, alignItems: 'flex-start' },
  label: { fontFamily: fonts.medium, ...ofSize(14.5), color: colors.textPrimary },
  hint: { ...textStyles.hint, marginTop: 2, color: colors.textMuted },
  backRow: {
    gap: 8,
    marginBottom: 4,
    borderBottomLeftRadius: 0,
    borderBottomRightRadius: 0,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: colors.border,
  },
  title: { ...textStyles.note, fontFamily: fonts.semibold, flex: 1, color: colors.textSecondary },
})
