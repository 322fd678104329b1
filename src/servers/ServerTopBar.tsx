import { StyleSheet, View } from 'react-native'
import { IdleVoiceTop } from '@/call-ui/IdleVoiceControls'
import { HeaderButton } from '@/chat/HeaderButton'
import type { Server } from '@/core/protocol'
import { dirStyle, writtenDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { Icon } from '@/ui/Icon'
import { PressScale } from '@/ui/motion/PressScale'
import { OneLine } from '@/ui/text/OneLine'
import { colors, textStyles } from '@/ui/theme'
import { VerifiedBadge } from '@/ui/VerifiedBadge'

interface ServerTopBarProps {
  /** Missing until the list or the server itself has come. */
  server: Server | undefined
  onBack: () => void
  onOpenSheet: () => void
  onMembers: () => void
}

export function ServerTopBar({ server, onBack, onOpenSheet, onMembers }: ServerTopBarProps) {
  const name = server?.name ?? ''
  return (
    <View style={styles.bar}>
      <HeaderButton icon="chevron-left" size={24} label={t('srv.backToList')} onPress={onBack} />
      <PressScale
        accessibilityRole="button"
        accessibilityLabel={name}
        accessibilityHint={t('srv.settings')}
        disabled={!server}
        pressedOpacity={0.7}
        scaleTo={0.98}
        onPress={onOpenSheet}
        testID="server-name"
        style={styles.title}
      >
        <OneLine style={[styles.name, dirStyle(writtenDir(name))]}>{name}</OneLine>
        {server?.isVerified && <VerifiedBadge size={14} />}
        {server && <Icon name="chevron-down" size={16} color={colors.textSecondary} />}
      </PressScale>
      <View style={styles.gap} />
      <HeaderButton icon="users" label={t('srv.manage.members')} onPress={onMembers} />
      <IdleVoiceTop />
    </View>
  )
}

const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    height: 51,
    paddingHorizontal: 8,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: colors.border,
  },
  title: { flexShrink: 1, minWidth: 0, height: 44, flexDirection: 'row', alignItems: 'center', gap: 6 },
  name: { ...textStyles.title, flexShrink: 1, color: colors.textHeading },
  gap: { flexGrow: 1 },
})
