import { useEffect } from 'react'
import { StyleSheet, View } from 'react-native'
import Animated, {
  type SharedValue,
  useAnimatedStyle,
  useSharedValue,
  withSpring,
  withTiming,
} from 'react-native-reanimated'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { scheduleOnRN } from 'react-native-worklets'
import { Avatar } from '@/avatars/Avatar'
import type { IncomingCall } from '@/calls/callState'
import { useCall } from '@/calls/callStore'
import { detectDirection, isolate, writtenDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { Icon } from '@/ui/Icon'
import { KeepsTouch } from '@/ui/layers/LayerTouches'
import { easing, spring } from '@/ui/motion/motion'
import { PressScale } from '@/ui/motion/PressScale'
import { OnTop } from '@/ui/OnTop'
import { AppText } from '@/ui/text/AppText'
import { OneLine } from '@/ui/text/OneLine'
import { textAt } from '@/ui/text/textAt'
import { accentA, colors, fonts, shadows, textStyles } from '@/ui/theme'
import { HangUpIcon } from '../HangUpIcon'
import { PulseRing } from '../PulseRing'
import { answer } from './answer'

const LEAVE = { duration: 200, easing: easing.accel }
const HEIGHT = 110

interface CallWaitingCardProps {
  incoming: IncomingCall
  visible: boolean
  /** The card has left. */
  onExited: () => void
}

/** A second call, while one goes on. */
export function CallWaitingCard({ incoming, visible, onExited }: CallWaitingCardProps) {
  const presence = useSharedValue(0)
  useEffect(() => {
    if (visible) {
      presence.set(withSpring(1, spring.toast))
      return
    }
    presence.set(
      withTiming(0, LEAVE, (finished) => {
        if (finished) scheduleOnRN(onExited)
      }),
    )
  }, [visible, onExited, presence])
  return (
    <OnTop>
      <Card incoming={incoming} visible={visible} presence={presence} />
    </OnTop>
  )
}

function subline({ isGroup, callerName, callType }: IncomingCall): string {
  if (isGroup) return t('call.isCalling', { name: isolate(callerName) })
  return t(callType === 'video' ? 'call.incomingVideo' : 'call.incoming')
}

interface CardProps extends Pick<CallWaitingCardProps, 'incoming' | 'visible'> {
  presence: SharedValue<number>
}

function Card({ incoming, visible, presence }: CardProps) {
  const { top } = useSafeAreaInsets()
  const { callerName, callerId, callerAvatar, isGroup, groupName, callType } = incoming
  const title = (isGroup && groupName) || callerName
  const line = subline(incoming)
  const kind = callType === 'video' ? 'video' : 'phone'
  const drop = useAnimatedStyle(() => ({
    opacity: Math.min(1, 1.5 * presence.get()),
    transform: [
      { translateY: (presence.get() - 1) * (top + HEIGHT) },
      { scale: 0.96 + 0.04 * presence.get() },
    ],
  }))
  return (
    <KeepsTouch style={styles.place}>
      <Animated.View
        role="alert"
        aria-label={t('call.waitingTitle')}
        pointerEvents={visible ? 'auto' : 'box-only'}
        style={[styles.card, drop]}
      >
        <View style={styles.face}>
          <Avatar name={callerName} id={callerId} uri={callerAvatar} size={44} />
        </View>
        <View style={styles.words}>
          <OneLine style={[styles.title, textAt('left', writtenDir(title))]}>{title}</OneLine>
          <View style={styles.line}>
            <Icon name={kind} size={12} color={colors.accent} />
            <OneLine style={[styles.kind, textAt('left', detectDirection(line))]}>{line}</OneLine>
          </View>
          <AppText side="left" style={styles.hint}>
            {t('call.waitingHint')}
          </AppText>
        </View>
        <PressScale
          scaleTo={0.88}
          hitSlop={6}
          accessibilityRole="button"
          accessibilityLabel={t('call.declineCall')}
          onPress={() => useCall.getState().declineIncoming()}
          style={[styles.button, { backgroundColor: colors.danger }]}
        >
          <HangUpIcon size={18} />
        </PressScale>
        <View>
          <PulseRing size={40} period={1600} to={1.55} from={0.45} />
          <PressScale
            scaleTo={0.88}
            hitSlop={6}
            accessibilityRole="button"
            accessibilityLabel={t('call.answerSwitch')}
            onPress={() => void answer()}
            style={[styles.button, { backgroundColor: colors.accent }]}
          >
            <Icon name={kind} size={18} color={colors.bgPrimary} filled={kind === 'phone'} />
          </PressScale>
        </View>
      </Animated.View>
    </KeepsTouch>
  )
}

const styles = StyleSheet.create({
  place: { alignItems: 'center' },
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    width: '100%',
    maxWidth: 400,
    padding: 12,
    borderRadius: 20,
    borderWidth: 1,
    borderColor: colors.border,
    backgroundColor: colors.bgTertiary,
    boxShadow: shadows.menu,
  },
  face: { padding: 2, borderRadius: 26, borderWidth: 1.5, borderColor: accentA(0.5) },
  words: { flex: 1, minWidth: 0, gap: 2 },
  title: { ...textStyles.label, fontFamily: fonts.bold, color: colors.textHeading },
  line: { flexDirection: 'row', alignItems: 'center', gap: 5 },
  kind: { ...textStyles.hint, fontFamily: fonts.medium, flex: 1, color: colors.textSecondary },
  hint: { ...textStyles.tiny, fontFamily: fonts.regular, color: colors.textMuted },
  button: { width: 40, height: 40, borderRadius: 20, alignItems: 'center', justifyContent: 'center' },
})
