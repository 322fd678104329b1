import { StyleSheet, View } from 'react-native'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { useCall } from '@/calls/callStore'
import { t } from '@/i18n/text'
import { Icon } from '@/ui/Icon'
import type { IconName } from '@/ui/iconPaths'
import { colors } from '@/ui/theme'
import { HangUpIcon } from '../HangUpIcon'
import { RoundButton } from '../RoundButton'
import { routeLooks } from '../routeLooks'

interface CallControlsProps {
  onRoute: () => void
  /** A touch, which keeps the buttons. */
  onTouch: () => void
}

export function CallControls({ onRoute, onTouch }: CallControlsProps) {
  const insets = useSafeAreaInsets()
  const { toggleCamera, toggleMute, toggleDeafen, hangUp } = useCall.getState()
  const camOn = useCall((state) => state.camOn)
  const camBusy = useCall((state) => state.camBusy)
  const muted = useCall((state) => state.muted)
  const deafened = useCall((state) => state.deafened)
  const padding = {
    paddingBottom: insets.bottom + 18,
    paddingLeft: insets.left + 4,
    paddingRight: insets.right + 4,
  }
  return (
    <View style={[styles.row, padding]} pointerEvents="box-none">
      <Switch
        label={t('call.toggleCam')}
        icon="video-off"
        activeIcon="video"
        active={camOn}
        busy={camBusy}
        onPress={() => void toggleCamera()}
        onPressIn={onTouch}
      />
      <Switch
        label={t('call.mic')}
        a11yLabel={t(muted ? 'call.unmute' : 'call.mute')}
        icon="mic"
        activeIcon="mic-off"
        active={muted}
        onPress={toggleMute}
        onPressIn={onTouch}
      />
      <Switch
        label={t(deafened ? 'call.undeafen' : 'call.deafen')}
        icon="headset"
        activeIcon="headset-off"
        active={deafened}
        onPress={toggleDeafen}
        onPressIn={onTouch}
      />
      <RouteSwitch onPress={onRoute} onPressIn={onTouch} />
      <RoundButton label={t('call.hangup')} color={colors.danger} onPress={hangUp}>
        <HangUpIcon size={24} />
      </RoundButton>
    </View>
  )
}

/** The loudspeaker; with a headset there, a choice of all that can play the call. */
function RouteSwitch({ onPress, onPressIn }: { onPress: () => void; onPressIn: () => void }) {
  const speaker = useCall((state) => state.speaker)
  const route = useCall((state) => state.audioRoute)
  const hasHeadset = useCall((state) => state.headsetThere)
  // Just turned off, the loudspeaker is still the route.
  const { label, icon } = routeLooks[route && route !== 'speaker' ? route : 'earpiece']
  return (
    <Switch
      label={t(speaker ? 'call.speaker' : label)}
      a11yLabel={hasHeadset ? t('call.audioOutput') : undefined}
      icon={icon}
      activeIcon="volume"
      active={speaker}
      onPress={onPress}
      onPressIn={onPressIn}
    />
  )
}

interface SwitchProps {
  label: string
  a11yLabel?: string
  icon: IconName
  activeIcon: IconName
  active: boolean
  busy?: boolean
  onPress: () => void
  onPressIn: () => void
}

const Switch = ({ icon, activeIcon, ...rest }: SwitchProps) => (
  <RoundButton
    {...rest}
    icons={[
      <Icon key="off" name={icon} size={24} color={colors.textPrimary} />,
      <Icon key="on" name={activeIcon} size={24} color={colors.bgPrimary} />,
    ]}
  />
)

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    justifyContent: 'space-evenly',
    alignSelf: 'center',
    width: '100%',
    // On a wide screen the hand would have to travel.
    maxWidth: 560,
    paddingTop: 12,
  },
})
