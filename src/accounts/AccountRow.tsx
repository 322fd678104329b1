import { Pressable, StyleSheet, Text, View } from 'react-native'
import { Avatar } from '@/avatars/Avatar'
import { MAX_ACCOUNTS } from '@/core/session/accountIndex'
import type { AccountSummary } from '@/core/session/useAccounts'
import { dirStyle, langDir, writtenDir } from '@/i18n/direction'
import { localDigits, t } from '@/i18n/text'
import { haptic } from '@/ui/haptics'
import { Icon } from '@/ui/Icon'
import { PopBadge } from '@/ui/motion/PopBadge'
import { pressedBg, ROW_RIPPLE } from '@/ui/rowFeedback'
import { OneLine } from '@/ui/text/OneLine'
import { readingRow } from '@/ui/text/readingRow'
import { readingSide, textAt } from '@/ui/text/textAt'
import { colors, fonts, textStyles } from '@/ui/theme'

const LONG_PRESS_MS = 380

const rowStyle = ({ pressed }: { pressed: boolean }) => [
  styles.row,
  readingRow(),
  { backgroundColor: pressedBg(pressed, colors.bgHover) },
]

interface AccountRowProps {
  account: AccountSummary
  active: boolean
  onPress?: () => void
  onLongPress?: () => void
  last?: boolean
}

export function AccountRow({ account, active, onPress, onLongPress, last = false }: AccountRowProps) {
  const name = account.displayName || account.username
  const longPress =
    onLongPress &&
    (() => {
      haptic('longPress')
      onLongPress()
    })
  return (
    <View>
      <Pressable
        accessibilityRole="button"
        aria-selected={active}
        accessibilityLabel={active ? `${name}, ${t('accounts.current')}` : t('accounts.switchTo', { name })}
        disabled={!onPress && !onLongPress}
        android_ripple={ROW_RIPPLE}
        delayLongPress={LONG_PRESS_MS}
        onPress={onPress}
        onLongPress={longPress}
        style={rowStyle}
      >
        <Avatar name={name} id={account.id} uri={account.avatar} size="sm" />
        <View style={styles.texts}>
          <OneLine style={[styles.name, textAt(readingSide(), writtenDir(name))]}>{name}</OneLine>
          <OneLine style={[styles.hint, textAt(readingSide(), 'ltr')]}>{`@${account.username}`}</OneLine>
        </View>
        <PopBadge visible={active} value={null}>
          <View style={styles.check}>
            <Icon name="check" size={14} color={colors.bgPrimary} />
          </View>
        </PopBadge>
      </Pressable>
      {!last && <View style={[styles.line, styles[readingSide()]]} />}
    </View>
  )
}

interface AddAccountRowProps {
  onPress: () => void
  /** How many accounts are held. */
  count: number
  last?: boolean
}

export function AddAccountRow({ onPress, count, last = true }: AddAccountRowProps) {
  const full = count >= MAX_ACCOUNTS
  const direction = dirStyle(langDir())
  return (
    <View>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t('accounts.add')}
        android_ripple={ROW_RIPPLE}
        onPress={onPress}
        style={(state) => [rowStyle(state), full && styles.full]}
      >
        <View style={styles.plus}>
          <Icon name="plus" size={20} color={colors.accent} />
        </View>
        <View style={styles.texts}>
          <OneLine style={[styles.name, styles.add, direction]}>{t('accounts.add')}</OneLine>
          <Text style={[styles.hint, full ? textAt(readingSide(), 'ltr') : direction]}>
            {full ? localDigits(`${count}/${MAX_ACCOUNTS}`) : t('accounts.addHint', { n: MAX_ACCOUNTS })}
          </Text>
        </View>
      </Pressable>
      {!last && <View style={[styles.line, styles[readingSide()]]} />}
    </View>
  )
}

const styles = StyleSheet.create({
  row: {
    alignItems: 'center',
    gap: 12,
    minHeight: 60,
    paddingHorizontal: 14,
    paddingVertical: 8,
    outlineOffset: -2,
  },
  full: { opacity: 0.6 },
  texts: { flex: 1, minWidth: 0, gap: 2 },
  name: { ...textStyles.label, fontFamily: fonts.semibold, color: colors.textHeading },
  add: { color: colors.accent },
  hint: { ...textStyles.note, color: colors.textMuted },
  check: {
    width: 22,
    height: 22,
    borderRadius: 11,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.accent,
  },
  plus: {
    width: 36,
    height: 36,
    borderRadius: 18,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.accentSoft,
  },
  line: { height: StyleSheet.hairlineWidth, backgroundColor: colors.border },
  // Where the pictures end.
  left: { marginLeft: 62 },
  right: { marginRight: 62 },
})
