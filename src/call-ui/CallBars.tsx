import { StyleSheet, View } from 'react-native'
import { CallClock } from '@/calls/CallClock'
import { SPEAKING_LEVEL } from '@/calls/callMedia'
import { useCallPrefs } from '@/calls/callPrefs'
import type { Call, CallConversation } from '@/calls/callState'
import { useCall } from '@/calls/callStore'
import { ongoingHasSomeone } from '@/calls/ongoingRules'
import { voiceHeard } from '@/calls/voiceRules'
import { langDir, writtenDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { Icon } from '@/ui/Icon'
import { PressScale } from '@/ui/motion/PressScale'
import { Reveal } from '@/ui/motion/Reveal'
import { OneLine } from '@/ui/text/OneLine'
import { textAt } from '@/ui/text/textAt'
import { colors, fonts, textStyles } from '@/ui/theme'
import { CallFaces } from './CallFaces'
import { EqBars } from './EqBars'
import { PulseRing } from './PulseRing'
import { openCallScreen } from './ring/answer'

/** The call that the user is in, under the header of a chat. */
export function ActiveCallBar() {
  const call = useCall((state) => state.call)
  const isOutgoing = useCall(({ phase }) => phase === 'outgoing')
  return <Reveal visible={call !== null}>{call && <CallBar call={call} isOutgoing={isOutgoing} />}</Reveal>
}

interface CallBarProps {
  call: Call
  isOutgoing: boolean
}

function CallBar({ call: { title, startedAt }, isOutgoing }: CallBarProps) {
  const volumes = useCallPrefs((state) => state.volumes)
  const isMuted = useCall((state) => state.muted)
  const isHeard = useCall((state) => voiceHeard(state, SPEAKING_LEVEL, volumes))
  return (
    <PressScale
      scaleTo={1}
      pressedOpacity={0.85}
      accessibilityRole="button"
      accessibilityLabel={t('call.expandCall')}
      onPress={openCallScreen}
      style={styles.bar}
    >
      <EqBars active={isHeard} color={colors.textHeading} />
      <OneLine style={[styles.title, textAt('left', writtenDir(title))]}>{title}</OneLine>
      {isMuted && <Icon name="mic-off" size={15} color={colors.textHeading} />}
      {!isOutgoing && startedAt ? (
        <CallClock since={startedAt} style={styles.state} />
      ) : (
        <OneLine style={styles.state}>{t(isOutgoing ? 'call.calling' : 'call.inCall')}</OneLine>
      )}
      <Icon name="chevron-right" size={16} color={colors.textHeading} />
    </PressScale>
  )
}

/** A call that goes on in this chat without the user. */
export function OngoingCallBanner({ conversation }: { conversation: CallConversation }) {
  const { id } = conversation
  const entry = useCall((state) => state.ongoing[id])
  const isHere = useCall(({ call }) => call?.scope === 'conv' && call.id === id)
  const visible = !isHere && ongoingHasSomeone(entry)

  const join = async () => {
    const isOn = await useCall.getState().joinOngoing(conversation)
    const { call } = useCall.getState()
    if (isOn && call?.scope === 'conv' && call.id === id) openCallScreen()
  }
  return (
    <Reveal visible={visible}>
      {entry && (
        <View style={styles.banner}>
          <CallFaces people={entry.participants} />
          <View style={styles.words}>
            <OneLine style={[styles.headline, textAt('left', langDir())]}>{t('call.inProgress')}</OneLine>
            <OneLine style={[styles.count, textAt('left', langDir())]}>
              {t('call.inCallCount', { n: entry.participants.length })}
            </OneLine>
          </View>
          <View>
            <PulseRing filled size={34} pulses={3} period={1800} to={1.18} from={0.35} style={styles.glow} />
            <PressScale
              scaleTo={0.94}
              accessibilityRole="button"
              onPress={() => void join()}
              style={styles.join}
            >
              <Icon name="phone" size={15} color={colors.bgPrimary} filled />
              <OneLine style={styles.joinText}>{t('call.join')}</OneLine>
            </PressScale>
          </View>
        </View>
      )}
    </Reveal>
  )
}

const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    height: 38,
    paddingHorizontal: 14,
    backgroundColor: colors.accentDeep,
  },
  title: { ...textStyles.body, fontFamily: fonts.semibold, flex: 1, color: colors.textHeading },
  state: { ...textStyles.note, fontFamily: fonts.medium, color: colors.textHeading },
  banner: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    paddingVertical: 8,
    paddingHorizontal: 12,
    borderBottomWidth: 1,
    borderBottomColor: colors.borderSubtle,
    backgroundColor: colors.bgSecondary,
  },
  words: { flex: 1, minWidth: 0 },
  headline: { ...textStyles.note, fontFamily: fonts.semibold, color: colors.textPrimary },
  count: { ...textStyles.hint, color: colors.textSecondary },
  glow: { top: 0, left: 0, width: '100%', marginTop: 0, marginLeft: 0, borderRadius: 10 },
  join: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    height: 34,
    paddingHorizontal: 12,
    borderRadius: 10,
    backgroundColor: colors.accent,
  },
  joinText: { ...textStyles.note, fontFamily: fonts.bold, color: colors.bgPrimary },
})
