import { router } from 'expo-router'
import { StyleSheet } from 'react-native'
import { CallClock } from '@/calls/CallClock'
import { useCall } from '@/calls/callStore'
import { dirStyle, langDir, writtenDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { Icon } from '@/ui/Icon'
import { PressScale } from '@/ui/motion/PressScale'
import { OneLine } from '@/ui/text/OneLine'
import { accentA, colors, fonts, textStyles } from '@/ui/theme'

/** The call that goes on while a web page is in front; a press leads to it. */
export function CallStrip() {
  const title = useCall((state) => state.call?.title)
  const startedAt = useCall((state) => state.call?.startedAt)
  const isOutgoing = useCall((state) => state.phase === 'outgoing')
  if (!title) return null
  return (
    <PressScale
      accessibilityRole="button"
      scaleTo={1}
      onPress={() => router.navigate('/call')}
      style={styles.strip}
    >
      <Icon name="wave" size={16} color={colors.accent} />
      <OneLine style={[styles.label, dirStyle(langDir())]}>
        {isOutgoing ? t('call.calling') : t('games.inCall')}
      </OneLine>
      <OneLine style={[styles.title, dirStyle(writtenDir(title))]}>{title}</OneLine>
      {startedAt ? <CallClock since={startedAt} style={styles.time} /> : null}
    </PressScale>
  )
}

const styles = StyleSheet.create({
  strip: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    height: 34,
    paddingHorizontal: 12,
    borderBottomWidth: 1,
    borderBottomColor: accentA(0.25),
    backgroundColor: colors.accentSoft,
  },
  label: { ...textStyles.note, fontFamily: fonts.semibold, color: colors.accent },
  title: { ...textStyles.note, flex: 1, color: colors.textPrimary },
  time: { ...textStyles.note, fontFamily: fonts.medium, color: colors.textSecondary },
})
