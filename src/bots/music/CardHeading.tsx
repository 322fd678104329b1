import { type ReactNode } from 'react'
import { StyleSheet, View } from 'react-native'
import { Icon } from '@/ui/Icon'
import type { IconName } from '@/ui/iconPaths'
import { AppText } from '@/ui/text/AppText'
import { colors, fonts, textStyles } from '@/ui/theme'

interface CardHeadingProps {
  icon?: IconName
  text: string
  color?: string
  /** Beside it. */
  children?: ReactNode
}

/** Says what a card is about. */
export const CardHeading = ({ icon, text, color = colors.accent, children }: CardHeadingProps) => (
  <View style={styles.row}>
    {icon && <Icon name={icon} size={13} color={color} />}
    <AppText numberOfLines={2} side="left" style={[styles.text, { color }]}>
      {text}
    </AppText>
    {children}
  </View>
)

const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: 6 },
  text: { ...textStyles.tiny, fontFamily: fonts.bold, maxWidth: '90%' },
})
