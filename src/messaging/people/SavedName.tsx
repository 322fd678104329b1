import { type StyleProp, StyleSheet, type TextStyle, View } from 'react-native'
import { useNameWithOwn } from '@/core/displayNames'
import { writtenDir } from '@/i18n/direction'
import { OneLine } from '@/ui/OneLine'
import { textAt } from '@/ui/textAt'
import { colors, fonts } from '@/ui/theme'

interface Props {
  userId: number | null | undefined
  fallback: string
  /** Adds the name that they gave themselves, where it is another one. */
  own?: boolean
  style?: StyleProp<TextStyle>
  ownStyle?: StyleProp<TextStyle>
}

export function SavedName({ userId, fallback, own = false, style, ownStyle }: Props) {
  const names = useNameWithOwn(userId, fallback)
  if (!own || names.own === null) return <OneLine style={style}>{names.name}</OneLine>
  return (
    <View style={styles.names}>
      <OneLine style={[style, styles.name]}>{names.name}</OneLine>
      <OneLine style={[styles.own, textAt('left', writtenDir(names.own)), ownStyle]}>
        {`(${names.own})`}
      </OneLine>
    </View>
  )
}

const styles = StyleSheet.create({
  names: { flexShrink: 1, minWidth: 0, flexDirection: 'row', alignItems: 'center', gap: 5 },
  // Only the other one gives way, until nothing of it is left.
  name: { flexShrink: 0, maxWidth: '100%' },
  own: {
    flexShrink: 1,
    color: colors.textMuted,
    fontFamily: fonts.regular,
    fontSize: 12,
  },
})
