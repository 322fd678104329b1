import { useEffect, useState } from 'react'
import { StyleSheet, Text, useWindowDimensions, View } from 'react-native'
import Animated, { useAnimatedStyle } from 'react-native-reanimated'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { Avatar } from '@/avatars/Avatar'
import type { IncomingCall } from '@/calls/callState'
import { useCall } from '@/calls/callStore'
import { detectDirection, dirStyle, isolate, writtenDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { gradientFill } from '@/platform/views/gradient'
import { Icon } from '@/ui/Icon'
import { Layer } from '@/ui/layers/layerHost'
import { colors, fonts, lineGrowth, ofSize, textStyles } from '@/ui/theme'
import { ToastLayer } from '@/ui/toast/ToastView'
import { callColors } from '../callColors'
import { HangUpIcon } from '../HangUpIcon'
import { PulseRing } from '../PulseRing'
import { RoundButton } from '../RoundButton'
import { answer } from './answer'
import { createRingChoice, type RingChoice } from './ringChoice'
import { useRingMotion } from './ringMotion'
import { keyPress, SlideButton } from './SlideButton'

const FACE = 104
/** With less height there is no room to spare. */
const LOW = 500

interface RingScreenProps {
  incoming: IncomingCall
  visible: boolean
  /** The screen has faded. */
  onExited: () => void
}

function subtitle({ isGroup, groupName, callType }: IncomingCall): string {
  if (isGroup) return t('call.incomingGroup', { name: isolate(groupName) })
  return t(callType === 'video' ? 'call.incomingVideo' : 'call.incoming')
}

/** A call that comes while there is no other has the whole screen. */
export function RingScreen({ incoming, visible, onExited }: RingScreenProps) {
  const { choice, decline, accept } = useRingChoice(visible)
  // Made anew, a window lies above one that has opened meanwhile.
  const [rises, setRises] = useState(0)
  return (
    // Only an answer leads out of here.
    <Layer key={rises} active={visible} onBack={() => undefined}>
      <RingBody
        incoming={incoming}
        visible={visible}
        onExited={onExited}
        choice={choice}
        onDecline={decline}
        onAnswer={accept}
      />
      <ToastLayer active={visible} onCovered={() => setRises(rises + 1)} />
    </Layer>
  )
}

function useRingChoice(visible: boolean) {
  const [latch] = useState(createRingChoice)
  const [choice, setChoice] = useState<RingChoice | null>(null)
  const [wasVisible, setWasVisible] = useState(visible)
  if (visible !== wasVisible) {
    setWasVisible(visible)
    if (visible) setChoice(null)
  }
  useEffect(() => {
    if (visible) latch.release()
  }, [visible, latch])

  return {
    choice,
    decline(): boolean {
      if (!latch.take('decline')) return false
      setChoice('decline')
      useCall.getState().declineIncoming()
      return true
    },
    accept(): boolean {
      if (!latch.take('answer')) return false
      setChoice('answer')
      void answer().then((isOn) => {
        if (isOn) return
        latch.release()
        setChoice(null)
      })
      return true
    },
  }
}

interface RingBodyProps extends RingScreenProps {
  choice: RingChoice | null
  onDecline: () => boolean
  onAnswer: () => boolean
}

function RingBody({ incoming, visible, onExited, choice, onDecline, onAnswer }: RingBodyProps) {
  const insets = useSafeAreaInsets()
  const motion = useRingMotion(visible, choice, onExited)
  const { callerName, callerId, callerAvatar } = incoming
  const line = subtitle(incoming)
  const { width, height } = useWindowDimensions()
  const isLow = height - insets.top - insets.bottom < LOW
  const place = {
    paddingTop: insets.top + (isLow ? 20 : 72),
    paddingBottom: insets.bottom + (isLow ? 12 : 40),
  }
  return (
    <Animated.View
      testID="ring-screen"
      pointerEvents={visible ? 'auto' : 'none'}
      style={[styles.screen, gradientFill(GROUND), place, motion.screen]}
    >
      <View style={[styles.caller, isLow && width > height && styles.beside]}>
        <Animated.View style={[styles.face, motion.picture]}>
          <PulseRing size={FACE} />
          <PulseRing size={FACE} delay={1100} />
          <Avatar name={callerName} id={callerId} userId={callerId} uri={callerAvatar} size={FACE} />
        </Animated.View>
        <Animated.View accessibilityRole="header" style={[styles.words, motion.words]}>
          <Text
            numberOfLines={2}
            maxFontSizeMultiplier={lineGrowth}
            style={[styles.name, dirStyle(writtenDir(callerName))]}
          >
            {callerName}
          </Text>
          <Text style={[styles.line, dirStyle(detectDirection(line))]}>{line}</Text>
        </Animated.View>
      </View>
      <Animated.View style={[styles.buttons, motion.buttons]}>
        <SlideButton hint={false} acting={choice === 'decline'} onAct={onDecline}>
          <Animated.View style={motion.decline}>
            <RoundButton big label={t('call.decline')} color={colors.danger} onPress={keyPress(onDecline)}>
              <HangUpIcon size={28} />
            </RoundButton>
          </Animated.View>
        </SlideButton>
        <SlideButton hint acting={choice === 'answer'} onAct={onAnswer}>
          <Animated.View style={motion.answer}>
            <RoundButton
              big
              label={t('call.accept')}
              color={colors.accentStrong}
              onPress={keyPress(onAnswer)}
            >
              <Handset nudge={motion.nudge} />
            </RoundButton>
          </Animated.View>
        </SlideButton>
      </Animated.View>
    </Animated.View>
  )
}

function Handset({ nudge }: { nudge: { get(): number } }) {
  const turn = useAnimatedStyle(() => ({ transform: [{ rotate: `${nudge.get()}deg` }] }))
  return (
    <Animated.View style={turn}>
      <Icon name="phone" size={28} color={colors.textHeading} filled />
    </Animated.View>
  )
}

const GROUND = `linear-gradient(180deg, ${callColors.ringTop}, ${colors.bgPrimary}, ${colors.wallGlow})`

const styles = StyleSheet.create({
  screen: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'space-between' },
  caller: { maxWidth: '100%', alignItems: 'center', gap: 28, paddingHorizontal: 24 },
  beside: { flexDirection: 'row' },
  face: { width: FACE, height: FACE },
  words: { flexShrink: 1, maxWidth: '100%', alignItems: 'center', gap: 8 },
  name: { fontFamily: fonts.bold, ...ofSize(26), color: colors.textHeading, textAlign: 'center' },
  line: { ...textStyles.label, color: colors.textSecondary, textAlign: 'center' },
  buttons: { flexDirection: 'row', alignItems: 'flex-end', gap: 80 },
})
