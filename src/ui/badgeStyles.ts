import { StyleSheet } from 'react-native'
import { colors, fonts, textStyles } from './theme'

/** The look of the counts that stand in rows and tabs. */
export const badgeStyles = StyleSheet.create({
  pill: {
    minWidth: 18,
    height: 18,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 5,
    borderRadius: 9,
    backgroundColor: colors.unread,
  },
  count: { ...textStyles.tiny, fontFamily: fonts.bold, color: colors.unreadText, marginTop: 2 },
})
