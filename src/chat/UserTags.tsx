import { memo } from 'react'
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native'
import { dirStyle } from '@/i18n/direction'
import { useTags } from '@/messaging/people/userTags'
import { colors, fonts, ofSize } from '@/ui/theme'

interface UserTagsProps {
  userId: number | null | undefined
  style?: StyleProp<ViewStyle>
}

/** The short coloured words that stand beside somebody's name. */
export const UserTags = memo(function UserTags({ userId, style }: UserTagsProps) {
  const tags = useTags(userId)
  if (!tags.length) return null
  return (
    <View style={[styles.row, style]}>
      {tags.map(({ id, tag, color }) => (
        <View key={id} style={[styles.chip, { backgroundColor: color }]}>
          <Text numberOfLines={1} allowFontScaling={false} style={[styles.word, dirStyle('ltr')]}>
            {tag}
          </Text>
        </View>
      ))}
    </View>
  )
})

const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexShrink: 0, gap: 4 },
  chip: { height: 16, justifyContent: 'center', paddingHorizontal: 5, borderRadius: 4 },
  word: {
    fontFamily: fonts.extrabold,
    ...ofSize(9),
    lineHeight: 12,
    color: colors.textHeading,
    includeFontPadding: false,
  },
})
