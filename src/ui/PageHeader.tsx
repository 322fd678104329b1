import type { ReactNode } from 'react'
import { StyleSheet, View } from 'react-native'
import { t } from '@/i18n/text'
import { AppText } from '@/ui/text/AppText'
import { Icon } from './Icon'
import { IconButton } from './IconButton'
import type { IconName } from './iconPaths'
import { leaveScreen } from './leaveScreen'
import { colors, textStyles } from './theme'

interface PageHeaderProps {
  /** '' where the screen itself says what it is. */
  title: string
  /** Before the title. */
  icon?: IconName
  /** In place of leaving the screen. */
  onBack?: () => void
  /** Behind the title. */
  children?: ReactNode
}

/** The title of a screen and the way back. */
export function PageHeader({ title, icon, onBack = leaveScreen, children }: PageHeaderProps) {
  return (
    <View style={styles.header}>
      <IconButton icon="back" label={t('common.back')} size={24} onPress={onBack} style={styles.back} />
      {icon && <Icon name={icon} size={20} color={colors.accent} />}
      {title !== '' && (
        <AppText accessibilityRole="header" numberOfLines={2} side="left" style={styles.title}>
          {title}
        </AppText>
      )}
      {children}
    </View>
  )
}

const styles = StyleSheet.create({
  header: { flexDirection: 'row', alignItems: 'center', gap: 4, minHeight: 56, paddingHorizontal: 8 },
  back: { width: 40, height: 40 },
  title: { ...textStyles.title, flex: 1, color: colors.textHeading },
})
