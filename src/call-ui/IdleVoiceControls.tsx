import { type ReactNode, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { useCall } from '@/calls/callStore'
import { t } from '@/i18n/text'
import { Icon } from '@/ui/Icon'
import { CrossFade } from '@/ui/motion/CrossFade'
import { PressScale } from '@/ui/motion/PressScale'
import { colors } from '@/ui/theme'
import { DeafenIcon, IDLE_ICON } from './DeafenIcon'

const TOP_ICON = 17

/** For headers: the switches stand there while no call has its own. */
export function IdleVoiceTop() {
  const isInCall = useCall((state) => state.call !== null)
  return isInCall ? null : <IdleVoiceControls size={TOP_ICON} />
}

/** The state of microphone and sound with which the next call begins. */
export function IdleVoiceControls({ size = IDLE_ICON }: { size?: number }) {
  const { toggleMute, toggleDeafen } = useCall.getState()
  const muted = useCall((state) => state.muted)
  const deafened = useCall((state) => state.deafened)
  return (
    <View style={styles.row}>
      <Btn label={t(muted ? 'call.unmute' : 'call.mute')} isOff={muted} onPress={toggleMute}>
        {(color) => (
          <CrossFade
            showSecond={muted}
            size={size}
            first={<Icon name="mic" size={size} color={color} />}
            second={<Icon name="mic-off" size={size} color={color} />}
          />
        )}
      </Btn>
      <Btn label={t(deafened ? 'call.undeafen' : 'call.deafen')} isOff={deafened} onPress={toggleDeafen}>
        {(color) => <DeafenIcon deafened={deafened} color={color} size={size} />}
      </Btn>
    </View>
  )
}

interface BtnProps {
  label: string
  /** Turned back on by the next press. */
  isOff: boolean
  onPress: () => void
  children: (color: string) => ReactNode
}

function Btn({ label, isOff, onPress, children }: BtnProps) {
  const [pressed, setPressed] = useState(false)
  return (
    <PressScale
      scaleTo={0.88}
      haptic={isOff ? 'toggleOn' : 'toggleOff'}
      accessibilityRole="button"
      accessibilityLabel={label}
      onPressIn={() => setPressed(true)}
      onPressOut={() => setPressed(false)}
      onPress={onPress}
      style={[styles.button, pressed && styles.pressed]}
    >
      <View style={!pressed && styles.calm}>
        {children(pressed ? colors.textSecondary : colors.textMuted)}
      </View>
    </PressScale>
  )
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: 2 },
  button: {
    width: 36,
    height: 36,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 8,
    // What opens and closes with them would cut off a focus ring around them.
    outlineOffset: -2,
  },
  pressed: { backgroundColor: colors.bgTertiary },
  calm: { opacity: 0.7 },
})
