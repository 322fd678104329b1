import type { ReactNode } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import { dirStyle, langDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { Icon } from '@/ui/Icon'
import type { IconName } from '@/ui/iconPaths'
import { PressScale } from '@/ui/motion/PressScale'
import { OneLine } from '@/ui/text/OneLine'
import { colors, fonts, textStyles } from '@/ui/theme'

export const PICTURE_SIZE = 80

interface InfoHeadProps {
  picture: ReactNode
  name: ReactNode
  /** Below the name. */
  line: string
  /** Below the buttons, which it does not move when it comes late. */
  children?: ReactNode
  onMessage: () => void
  onCall: () => void
  /** For those who may bring others in. */
  onAdd?: () => void
}

/** Who or what a chat's details are about, and what can be done from here. */
export function InfoHead({ picture, name, line, children, onMessage, onCall, onAdd }: InfoHeadProps) {
  return (
    <View style={styles.head}>
      {picture}
      <View style={styles.name}>{name}</View>
      <OneLine style={[styles.line, dirStyle(langDir())]}>{line}</OneLine>
      <View style={styles.acts}>
        <Act icon="chat" label={t('info.message')} onPress={onMessage} />
        <Act icon="phone" label={t('info.call')} onPress={onCall} />
        {onAdd && <Act icon="user-plus" label={t('info.add')} onPress={onAdd} />}
      </View>
      {children}
    </View>
  )
}

function Act({ icon, label, onPress }: { icon: IconName; label: string; onPress: () => void }) {
  return (
    <PressScale accessibilityRole="button" onPress={onPress} style={styles.act}>
      <Icon name={icon} size={20} color={colors.accent} />
      <Text numberOfLines={1} adjustsFontSizeToFit minimumFontScale={0.8} style={styles.actText}>
        {label}
      </Text>
    </PressScale>
  )
}

export const nameStyle = {
  ...textStyles.display,
  color: colors.textHeading,
} as const

const styles = StyleSheet.create({
  head: { alignItems: 'center', paddingBottom: 12 },
  name: {
    maxWidth: '100%',
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 6,
    marginTop: 10,
    paddingHorizontal: 20,
  },
  line: { ...textStyles.note, maxWidth: '100%', paddingHorizontal: 20, color: colors.textMuted },
  acts: { flexDirection: 'row', gap: 10, marginTop: 16 },
  act: {
    width: 84,
    height: 64,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 5,
    paddingHorizontal: 6,
    borderRadius: 16,
    backgroundColor: colors.bgTertiary,
  },
  actText: { ...textStyles.note, fontFamily: fonts.medium, color: colors.textPrimary },
})
