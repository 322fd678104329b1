import { useState } from 'react'
import { type StyleProp, StyleSheet, type TextStyle, View } from 'react-native'
import { useNameWithOwn } from '@/core/displayNames'
import { writtenDir } from '@/i18n/direction'
import { OneLine } from '@/ui/text/OneLine'
import { textAt } from '@/ui/text/textAt'
import { colors, textStyles } from '@/ui/theme'
import { useMeasured } from '@/ui/useMeasured'

/** In px. A short name is narrow even where it has all the room it needs. */
const leastWidth = (own: string) => Math.min(26, 6 + 3 * own.length)

interface Looks {
  style?: StyleProp<TextStyle>
  ownStyle?: StyleProp<TextStyle>
}

interface NameWithOwnProps extends Looks {
  name: string
  /** What they call themselves, where it is another name. */
  own: string | null | undefined
}

export function NameWithOwn({ name, own, style, ownStyle }: NameWithOwnProps) {
  if (!own) return <OneLine style={style}>{name}</OneLine>
  return (
    <View style={styles.names}>
      <OneLine style={[style, styles.name]}>{name}</OneLine>
      <OwnName own={own} style={ownStyle} />
    </View>
  )
}

/** Gives way to the other name. The last bit of it, a bare parenthesis, would say nothing. */
function OwnName({ own, style }: { own: string; style: StyleProp<TextStyle> }) {
  const [isCramped, setCramped] = useState(false)
  const measured = useMeasured(({ width }) => setCramped(width < leastWidth(own)))
  return (
    <View {...measured} style={[styles.place, isCramped && styles.hidden]}>
      <OneLine style={[styles.own, textAt('left', writtenDir(own)), style]}>{`(${own})`}</OneLine>
    </View>
  )
}

interface SavedNameProps extends Looks {
  userId: number | null | undefined
  fallback: string
  /** Adds the name that they gave themselves, where it is another one. */
  own?: boolean
}

export function SavedName({ userId, fallback, own = false, ...looks }: SavedNameProps) {
  const names = useNameWithOwn(userId, fallback)
  return <NameWithOwn name={names.name} own={own ? names.own : null} {...looks} />
}

const styles = StyleSheet.create({
  names: { flexShrink: 1, minWidth: 0, flexDirection: 'row', alignItems: 'center', gap: 5 },
  // Only the other one gives way, until nothing of it is left.
  name: { flexShrink: 0, maxWidth: '100%' },
  place: { flexShrink: 1, minWidth: 0 },
  hidden: { opacity: 0 },
  own: { ...textStyles.hint, color: colors.textMuted },
})
