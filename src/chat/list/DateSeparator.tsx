import { memo } from 'react'
import { StyleSheet, View } from 'react-native'
import { AppText } from '@/ui/text/AppText'
import { colors, fonts, textStyles } from '@/ui/theme'

export const DateSeparator = memo(function DateSeparator({ label }: { label: string }) {
  return (
    <View style={styles.pill}>
      <AppText style={styles.text}>{label}</AppText>
    </View>
  )
})

const styles = StyleSheet.create({
  pill: {
    alignSelf: 'center',
    marginVertical: 10,
    paddingVertical: 4,
    paddingHorizontal: 12,
    borderRadius: 12,
    backgroundColor: colors.bgSecondary,
  },
  text: { ...textStyles.hint, fontFamily: fonts.medium, color: colors.textSecondary },
})
