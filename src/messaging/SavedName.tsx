import { Text, type StyleProp, type TextStyle } from 'react-native'
import { isolate } from '@/i18n/direction'
import { colors, fonts } from '@/ui/theme'
import { useNameWithOwn } from './displayNames'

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
  return (
    <Text numberOfLines={1} style={style}>
      {names.name}
      {own && names.own !== null && (
        <Text style={[{ color: colors.textMuted, fontFamily: fonts.regular, fontSize: 12 }, ownStyle]}>
          {` (${isolate(names.own)})`}
        </Text>
      )}
    </Text>
  )
}
