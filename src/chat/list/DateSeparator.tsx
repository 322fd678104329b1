import { memo } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import { dirStyle, langDir } from '@/i18n/direction'
import { colors, fonts, textStyles } from '@/ui/theme'

export const DateSeparator = memo(function DateSeparator({ label }: { label: string }) {
  return (
    <View style={styles.pill}>
      <Text style={[styles.text, dirStyle(langDir())]}>{label}</Text>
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
