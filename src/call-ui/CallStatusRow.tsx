import { useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { CallClock } from '@/calls/CallClock'
import type { Call } from '@/calls/callState'
import { isLineAway, useCall } from '@/calls/callStore'
import { langDir, writtenDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { PressScale } from '@/ui/motion/PressScale'
import { OneLine } from '@/ui/text/OneLine'
import { textAt } from '@/ui/text/textAt'
import { colors, fonts, textStyles } from '@/ui/theme'
import { callColors } from './callColors'
import { HangUpIcon } from './HangUpIcon'
import { openCallScreen } from './ring/answer'
import { VoiceSquare } from './VoiceSquare'

interface CallStatusRowProps {
  call: Call
  isOutgoing: boolean
}

export function CallStatusRow({ call: { title, startedAt }, isOutgoing }: CallStatusRowProps) {
  const isSpeaking = useCall(({ selfSpeaking, muted, phase }) => selfSpeaking && !muted && phase === 'active')
  const isAway = useCall(isLineAway)
  return (
    <View style={styles.row}>
      <PressScale
        scaleTo={1}
        pressedOpacity={0.8}
        accessibilityRole="button"
        onPress={openCallScreen}
        style={styles.opener}
      >
        <VoiceSquare active={isSpeaking} />
        <View style={styles.words}>
          <View style={styles.line}>
            {!isAway && (
              <OneLine style={[styles.state, textAt('left', langDir())]}>
                {t(isOutgoing ? 'call.calling' : 'call.voiceConnected')}
              </OneLine>
            )}
            {startedAt !== null && <CallClock since={startedAt} style={styles.time} />}
          </View>
          <OneLine style={[styles.title, textAt('left', writtenDir(title))]}>{title}</OneLine>
        </View>
      </PressScale>
      <EndButton />
    </View>
  )
}

function EndButton() {
  const [isPressed, setPressed] = useState(false)
  return (
    <PressScale
      scaleTo={0.9}
      hitSlop={8}
      accessibilityRole="button"
      accessibilityLabel={t('call.hangup')}
      onPressIn={() => setPressed(true)}
      onPressOut={() => setPressed(false)}
      onPress={() => useCall.getState().hangUp()}
      style={[styles.end, isPressed && styles.ending]}
    >
      <HangUpIcon size={15} color={isPressed ? colors.textHeading : callColors.dangerInk} />
    </PressScale>
  )
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 10, paddingRight: 10 },
  opener: {
    flex: 1,
    minWidth: 0,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    paddingLeft: 12,
    paddingVertical: 8,
  },
  words: { flex: 1, minWidth: 0 },
  line: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  state: { ...textStyles.note, fontFamily: fonts.bold, flexShrink: 1, color: colors.accent },
  time: { ...textStyles.hint, fontFamily: fonts.medium, color: colors.textSecondary },
  title: { ...textStyles.hint, color: colors.textSecondary },
  end: {
    width: 30,
    height: 30,
    borderRadius: 10,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: callColors.endFill,
  },
  ending: { backgroundColor: colors.danger },
})
