import { useRouter } from 'expo-router'
import { StyleSheet, Text, View } from 'react-native'
import type { Call } from '@/calls/callState'
import { useCall } from '@/calls/callStore'
import { formatDuration } from '@/calls/callTime'
import { langDir, writtenDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { Icon } from '@/ui/Icon'
import { OneLine } from '@/ui/OneLine'
import { PressScale } from '@/ui/PressScale'
import { Reveal } from '@/ui/Reveal'
import { textAt } from '@/ui/textAt'
import { accentA, colors, fonts, washes } from '@/ui/theme'
import { useNow } from '@/ui/useNow'
import { callColors } from './callColors'
import { DeafenIcon } from './DeafenIcon'
import { EqBars } from './EqBars'
import { HangUpIcon } from './HangUpIcon'
import { IconBtn } from './IconBtn'
import { IdleVoiceControls } from './IdleVoiceControls'
import { SelfCameraView } from './VideoViews'

/** The running call at the foot of a screen. `idle`: without a call the user's own switches stand there. */
export function CallMiniBar({ idle = true }: { idle?: boolean }) {
  const call = useCall((state) => state.call)
  return (
    <View style={[styles.bar, (idle || call) && styles.room]}>
      <Reveal visible={call !== null} from="bottom" grows>
        {call && <CallBox call={call} />}
      </Reveal>
      {idle && (
        <Reveal visible={call === null} from="bottom" grows>
          <IdleVoiceControls />
        </Reveal>
      )}
    </View>
  )
}

function CallBox({ call }: { call: Call }) {
  const router = useRouter()
  const open = () => router.push('/call')
  return (
    <View style={styles.box}>
      <CameraPreview onPress={open} />
      <StatusRow call={call} onPress={open} />
      <Controls onExpand={open} />
    </View>
  )
}

function CameraPreview({ onPress }: { onPress: () => void }) {
  const isOn = useCall((state) => state.camOn)
  const aspect = useCall((state) => state.camAspect)
  return (
    <Reveal visible={isOn} grows>
      <PressScale
        scaleTo={1}
        accessibilityRole="button"
        accessibilityLabel={t('call.expandCall')}
        onPress={onPress}
        style={styles.preview}
      >
        <View style={{ height: '100%', aspectRatio: aspect }}>
          <SelfCameraView />
        </View>
        <View style={styles.you}>
          <Icon name="video" size={12} color={colors.textHeading} />
          <Text style={styles.youText}>{t('call.you')}</Text>
        </View>
      </PressScale>
    </Reveal>
  )
}

function StatusRow({ call: { title, startedAt }, onPress }: { call: Call; onPress: () => void }) {
  const isOutgoing = useCall(({ phase }) => phase === 'outgoing')
  const isSpeaking = useCall(({ selfSpeaking, muted, phase }) => selfSpeaking && !muted && phase === 'active')
  return (
    <View style={styles.status}>
      <PressScale
        scaleTo={1}
        pressedOpacity={0.8}
        accessibilityRole="button"
        onPress={onPress}
        style={styles.statusPress}
      >
        <VoiceSquare active={isSpeaking} />
        <View style={styles.words}>
          <View style={styles.line}>
            <Text
              numberOfLines={1}
              maxFontSizeMultiplier={1.3}
              style={[styles.state, textAt('left', langDir())]}
            >
              {t(isOutgoing ? 'call.calling' : 'call.voiceConnected')}
            </Text>
            {startedAt !== null && <Elapsed since={startedAt} />}
          </View>
          <OneLine maxFontSizeMultiplier={1.3} style={[styles.title, textAt('left', writtenDir(title))]}>
            {title}
          </OneLine>
        </View>
      </PressScale>
      <PressScale
        scaleTo={0.9}
        hitSlop={8}
        accessibilityRole="button"
        accessibilityLabel={t('call.hangup')}
        onPress={() => useCall.getState().hangUp()}
        style={({ pressed }) => [
          styles.end,
          { backgroundColor: pressed ? colors.danger : callColors.endFill },
        ]}
      >
        <HangUpIcon size={15} color={callColors.dangerInk} />
      </PressScale>
    </View>
  )
}

function Elapsed({ since }: { since: number }) {
  const now = useNow()
  return (
    <Text maxFontSizeMultiplier={1.3} style={styles.time}>
      {formatDuration(now - since)}
    </Text>
  )
}

interface VoiceSquareProps {
  size?: number
  color?: string
  active: boolean
}

export function VoiceSquare({ size = 18, color = colors.accent, active }: VoiceSquareProps) {
  const look = { width: size, height: size, borderRadius: 0.24 * size, borderColor: color }
  return (
    <View style={[styles.square, look]}>
      <EqBars active={active} color={color} size={0.72 * size} />
    </View>
  )
}

function Controls({ onExpand }: { onExpand: () => void }) {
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
      <IconBtn label={t('call.expandCall')} iconKey="expand" onPress={onExpand}>
        <Icon name="expand" size={16} color={colors.textSecondary} />
      </IconBtn>
    </View>
  )
}

const styles = StyleSheet.create({
  bar: { paddingHorizontal: 10 },
  room: { paddingBottom: 8 },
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
  youText: { color: colors.textHeading, fontFamily: fonts.semibold, fontSize: 11 },
  status: { flexDirection: 'row', alignItems: 'center', gap: 10, paddingRight: 10 },
  statusPress: {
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
  state: { flexShrink: 1, color: colors.accent, fontFamily: fonts.bold, fontSize: 13 },
  time: {
    color: colors.textSecondary,
    fontFamily: fonts.medium,
    fontSize: 12,
    fontVariant: ['tabular-nums'],
  },
  title: { color: colors.textSecondary, fontFamily: fonts.regular, fontSize: 12 },
  end: { width: 30, height: 30, borderRadius: 10, alignItems: 'center', justifyContent: 'center' },
  square: {
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1.5,
    backgroundColor: accentA(0.08),
  },
  controls: {
    flexDirection: 'row',
    justifyContent: 'space-between',
    paddingHorizontal: 12,
    paddingBottom: 10,
  },
})
