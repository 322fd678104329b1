import { type StyleProp, StyleSheet, type TextStyle } from 'react-native'
import { useNameWithOwn } from '@/core/displayNames'
import { writtenDir } from '@/i18n/direction'
import { OneLine } from '@/ui/OneLine'
import { textAt } from '@/ui/textAt'
import { colors, fonts } from '@/ui/theme'

interface Props {
  userId: number | null | undefined
  fallback: string
  /** Adds the name that they gave themselves, where it is another one; for a row, in which that one gives way. */
  own?: boolean
  style?: StyleProp<TextStyle>
  ownStyle?: StyleProp<TextStyle>
}

export function SavedName({ userId, fallback, own = false, style, ownStyle }: Props) {
  const names = useNameWithOwn(userId, fallback)
  return (
    <>
      <OneLine style={style}>{names.name}</OneLine>
      {own && names.own !== null && (
        <OneLine style={[styles.own, textAt('left', writtenDir(names.own)), ownStyle]}>
          {`(${names.own})`}
        </OneLine>
      )}
    </>
  )
}

const styles = StyleSheet.create({
  own: {
    flexShrink: 1000,
    color: colors.textMuted,
    fontFamily: fonts.regular,
    fontSize: 12,
  },
})
