import { StyleSheet, useWindowDimensions, View } from 'react-native'
import type { Call } from '@/calls/callState'
import { useCall } from '@/calls/callStore'
import { t } from '@/i18n/text'
import { Icon } from '@/ui/Icon'
import { PressScale } from '@/ui/motion/PressScale'
import { Reveal } from '@/ui/motion/Reveal'
import { OneLine } from '@/ui/text/OneLine'
import { colors, fonts, textStyles, washes } from '@/ui/theme'
import { callColors } from './callColors'
import { CallStatusRow } from './CallStatusRow'
import { DeafenIcon } from './DeafenIcon'
import { IconBtn } from './IconBtn'
import { openCallScreen } from './ring/answer'
import { SelfCameraView } from './VideoViews'

/** In a lower window the preview would cover all that the screen is for. */
const PREVIEW_FROM = 480

interface CallBoxProps {
  call: Call
  isOutgoing: boolean
}

/** The running call, with all that is needed to leave its screen closed. */
export const CallBox = (props: CallBoxProps) => (
  <View style={styles.box}>
    <CameraPreview />
    <CallStatusRow {...props} />
    <Controls />
  </View>
)

function CameraPreview() {
  const isOn = useCall((state) => state.camOn)
  const aspect = useCall((state) => state.camAspect)
  const { height } = useWindowDimensions()
  return (
    <Reveal visible={isOn && height >= PREVIEW_FROM} grows>
      <PressScale
        scaleTo={1}
        accessibilityRole="button"
        accessibilityLabel={t('call.expandCall')}
        onPress={openCallScreen}
        style={styles.preview}
      >
        <View style={{ height: '100%', aspectRatio: aspect }}>
          <SelfCameraView />
        </View>
        <View style={styles.you}>
          <Icon name="video" size={12} color={colors.textHeading} />
          <OneLine style={styles.youText}>{t('call.you')}</OneLine>
        </View>
      </PressScale>
    </Reveal>
  )
}

function Controls() {
  const { toggleCamera, toggleMute, toggleDeafen } = useCall.getState()
  const camOn = useCall((state) => state.camOn)
  const muted = useCall((state) => state.muted)
  const deafened = useCall((state) => state.deafened)
  const ink = (isOff: boolean) => (isOff ? callColors.dangerInk : colors.textSecondary)
  return (
    <View style={styles.controls}>
      <IconBtn
        label={t(camOn ? 'call.camOff' : 'call.camOn')}
        iconKey={camOn ? 'on' : 'off'}
        active={camOn}
        onPress={() => void toggleCamera()}
      >
        <Icon
          name={camOn ? 'video' : 'video-off'}
          size={16}
          color={camOn ? colors.accent : colors.textSecondary}
        />
      </IconBtn>
      <IconBtn
        label={t(muted ? 'call.unmute' : 'call.mute')}
        iconKey={muted ? 'on' : 'off'}
        danger={muted}
        onPress={toggleMute}
      >
        <Icon name={muted ? 'mic-off' : 'mic'} size={16} color={ink(muted)} />
      </IconBtn>
      <IconBtn
        label={t(deafened ? 'call.undeafen' : 'call.deafen')}
        iconKey={deafened ? 'on' : 'off'}
        danger={deafened}
        onPress={toggleDeafen}
      >
        <DeafenIcon deafened={deafened} color={ink(deafened)} size={16} />
      </IconBtn>
      <IconBtn label={t('call.expandCall')} iconKey="expand" onPress={openCallScreen}>
        <Icon name="expand" size={16} color={colors.textSecondary} />
      </IconBtn>
    </View>
  )
}

const styles = StyleSheet.create({
  box: {
    overflow: 'hidden',
    borderRadius: 16,
    borderWidth: 1,
    borderColor: colors.borderSubtle,
    backgroundColor: colors.bgSecondary,
  },
  preview: { height: 140, alignItems: 'center', backgroundColor: washes.dim },
  you: {
    position: 'absolute',
    left: 8,
    bottom: 8,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 5,
    height: 22,
    paddingHorizontal: 8,
    borderRadius: 11,
    backgroundColor: washes.onPicture,
  },
  youText: { ...textStyles.tiny, fontFamily: fonts.semibold, color: colors.textHeading },
  controls: {
    flexDirection: 'row',
    justifyContent: 'space-between',
    paddingHorizontal: 12,
    paddingBottom: 10,
  },
})
