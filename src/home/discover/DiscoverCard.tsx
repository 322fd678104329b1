import { ActivityIndicator, StyleSheet, View } from 'react-native'
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated'
import type { FoundServer } from '@/core/protocol'
import { ServerDot } from '@/home/servers/ServerDot'
import { langDir, writtenDir } from '@/i18n/direction'
import { t, tp } from '@/i18n/text'
import { gradientFill } from '@/platform/views/gradient'
import { Picture } from '@/platform/views/Picture'
import { ErrorBox } from '@/ui/ErrorBox'
import { Icon } from '@/ui/Icon'
import { popIn } from '@/ui/motion/chatAnim'
import { easing } from '@/ui/motion/motion'
import { Moving } from '@/ui/motion/Moving'
import { PressScale } from '@/ui/motion/PressScale'
import { OneLine } from '@/ui/text/OneLine'
import { textAt } from '@/ui/text/textAt'
import { WrittenText } from '@/ui/text/WrittenText'
import { colors, fonts, textStyles } from '@/ui/theme'
import { usePictureSource } from '@/ui/usePictureSource'
import { home } from '../homeColors'

interface DiscoverCardProps {
  server: FoundServer
  /** This server is being joined, or has just been. */
  busy: boolean
  joined: boolean
  /** Another one is. */
  disabled: boolean
  error?: string
  onJoin: () => void
  onOpen: () => void
}

export function DiscoverCard(props: DiscoverCardProps) {
  const { server, error } = props
  const { name, description, memberCount } = server
  const banner = usePictureSource(server.banner)
  return (
    <View style={styles.card}>
      <View style={[styles.strip, gradientFill(home.banner)]}>{banner && <Banner {...banner} />}</View>
      <View style={styles.dot}>
        <ServerDot server={server} size={42} />
      </View>
      <View style={styles.body}>
        <OneLine style={[styles.name, textAt('left', writtenDir(name))]}>{name}</OneLine>
        {description ? (
          <WrittenText numberOfLines={2} side="left" style={styles.description}>
            {description}
          </WrittenText>
        ) : null}
        <View style={styles.foot}>
          <Icon name="users" size={14} color={colors.textMuted} />
          <OneLine style={[styles.members, textAt('left', langDir())]}>
            {tp('discover.members', memberCount || 0)}
          </OneLine>
          <CardButton {...props} />
        </View>
        {error ? <ErrorBox text={error} style={styles.error} /> : null}
      </View>
    </View>
  )
}

function CardButton({ server, busy, joined, disabled, onJoin, onOpen }: DiscoverCardProps) {
  if (server.isMember && !busy) {
    return (
      <PressScale accessibilityRole="button" onPress={onOpen} style={[styles.button, styles.plain]}>
        <OneLine style={[styles.buttonText, styles.plainText]}>{t('discover.open')}</OneLine>
      </PressScale>
    )
  }
  const faded = (busy && !joined) || disabled
  return (
    <PressScale
      accessibilityRole="button"
      accessibilityLabel={t('discover.join')}
      aria-busy={busy && !joined}
      disabled={busy || disabled}
      onPress={onJoin}
      style={[styles.button, faded && styles.faded]}
    >
      {joined ? (
        <Moving entering={popIn}>
          <Icon name="check" size={18} color={colors.bgPrimary} strokeWidth={3} />
        </Moving>
      ) : (
        <>
          {busy && <ActivityIndicator size="small" color={colors.bgPrimary} />}
          <OneLine style={styles.buttonText}>{t('discover.join')}</OneLine>
        </>
      )}
    </PressScale>
  )
}

const FADE_IN = { duration: 200, easing: easing.outQuint }

function Banner({ uri, onError }: { uri: string; onError: () => void }) {
  const shown = useSharedValue(0)
  const fade = useAnimatedStyle(() => ({ opacity: shown.get() }))
  return (
    <Animated.View style={[StyleSheet.absoluteFill, fade]}>
      <Picture uri={uri} onLoad={() => shown.set(withTiming(1, FADE_IN))} onError={onError} />
    </Animated.View>
  )
}

const styles = StyleSheet.create({
  card: { overflow: 'hidden', borderRadius: 16, backgroundColor: colors.bgTertiary },
  strip: { height: 64, overflow: 'hidden' },
  dot: {
    position: 'absolute',
    top: 36,
    left: 12,
    padding: 3,
    borderRadius: 24,
    backgroundColor: colors.bgTertiary,
  },
  body: { paddingTop: 24, paddingHorizontal: 14, paddingBottom: 12 },
  name: { ...textStyles.heading, color: colors.textHeading },
  description: { ...textStyles.note, color: colors.textSecondary },
  foot: { flexDirection: 'row', alignItems: 'center', gap: 6, marginTop: 10 },
  members: { ...textStyles.note, flex: 1, color: colors.textMuted },
  button: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 7,
    minWidth: 84,
    height: 34,
    paddingHorizontal: 16,
    borderRadius: 17,
    backgroundColor: colors.accent,
  },
  plain: { backgroundColor: colors.bgHover, borderWidth: 1, borderColor: colors.border },
  faded: { opacity: 0.5 },
  buttonText: { ...textStyles.note, fontFamily: fonts.bold, color: colors.bgPrimary },
  plainText: { color: colors.textPrimary },
  error: { marginTop: 10 },
})
