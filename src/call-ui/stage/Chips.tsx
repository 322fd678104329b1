import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native'
import Animated, { type AnimatedStyle } from 'react-native-reanimated'
import { chipState, type ChipState } from '@/calls/callRules'
import { useCall } from '@/calls/callStore'
import type { CallParticipant } from '@/core/protocol'
import { detectDirection, dirStyle, writtenDir } from '@/i18n/direction'
import { formatPing } from '@/i18n/format'
import { t } from '@/i18n/text'
import { Icon } from '@/ui/Icon'
import { OneLine } from '@/ui/text/OneLine'
import { colors, fonts, textStyles, washes } from '@/ui/theme'
import { callColors } from '../callColors'

type StateWords = 'all' | 'ping' | 'none'

interface ChipsProps {
  person: CallParticipant
  isMe: boolean
  micOff: boolean
  mutedForMe: boolean
  /** The picture is a shared screen. */
  screen: boolean
  /** What there is room for beside the name. */
  words?: StateWords
  style: StyleProp<AnimatedStyle<ViewStyle>>
}

const CHIP = 24

const DOTS: Partial<Record<string, string>> = {
  connected: colors.success,
  connecting: callColors.waiting,
  reconnecting: callColors.troubled,
}

function stateText(state: ChipState, ping: number | null): string {
  if (state === 'ping') return formatPing(ping ?? 0)
  if (state === 'ringing') return t('call.ringing')
  if (state === 'connected') return t('call.connected')
  return t(state === 'connecting' ? 'call.connecting' : 'call.reconnecting')
}

/** Who somebody is, and how well they are connected. */
export function Chips({ person, isMe, micOff, mutedForMe, screen, words = 'all', style }: ChipsProps) {
  const name = isMe ? t('call.you') : person.name
  return (
    <Animated.View pointerEvents="none" style={[styles.row, style]}>
      <View style={[styles.chip, words === 'none' && styles.tight]}>
        {screen && (
          <View style={styles.screen}>
            <Icon name="screen-share" size={11} color={colors.textHeading} />
          </View>
        )}
        {micOff && <Icon name="mic-off" size={13} color={colors.danger} />}
        {mutedForMe && <Icon name="mute" size={13} color={colors.danger} />}
        <OneLine style={[styles.name, dirStyle(writtenDir(name))]}>{name}</OneLine>
      </View>
      <StateChip person={person} words={words} />
    </Animated.View>
  )
}

function StateChip({ person, words }: { person: CallParticipant; words: StateWords }) {
  const { userId, ringing } = person
  const ping = useCall(({ participants }) => participants.find((one) => one.userId === userId)?.ping ?? null)
  const state = words === 'none' ? null : chipState({ ...person, ping }, words === 'ping')
  const text = state && stateText(state, ping)
  const dot = ringing ? callColors.waiting : DOTS[person.state]
  return (
    <View
      style={[
        styles.chip,
        !text && styles.whole,
        state === 'ping' && styles.yielding,
        words === 'none' && styles.tight,
      ]}
    >
      <View style={styles.dotPlace}>
        <View style={[styles.dot, { backgroundColor: dot }]} />
      </View>
      {text && <OneLine style={[styles.state, dirStyle(detectDirection(text))]}>{text}</OneLine>}
    </View>
  )
}

const styles = StyleSheet.create({
  row: { position: 'absolute', flexDirection: 'row', justifyContent: 'space-between', gap: 6 },
  chip: {
    flexDirection: 'row',
    alignItems: 'center',
    flexShrink: 1,
    gap: 5,
    height: CHIP,
    paddingHorizontal: 8,
    borderRadius: CHIP / 2,
    backgroundColor: washes.onPicture,
  },
  whole: { flexShrink: 0 },
  // Before the name is cut, what stands beside the dot falls into a second line, which nobody sees.
  yielding: {
    flexShrink: 100_000,
    // A phone adds up widths a hair wrongly: with no room to spare some texts would fall that fit.
    flexGrow: 0.01,
    flexWrap: 'wrap',
    justifyContent: 'center',
    minWidth: 23,
    overflow: 'hidden',
  },
  tight: { gap: 3, paddingHorizontal: 6 },
  screen: { padding: 3, borderRadius: 6, backgroundColor: colors.danger },
  name: { ...textStyles.hint, fontFamily: fonts.semibold, flexShrink: 1, color: colors.textHeading },
  dotPlace: { height: CHIP, justifyContent: 'center' },
  dot: { width: 7, height: 7, borderRadius: 4 },
  state: { ...textStyles.tiny, flexShrink: 1, color: colors.textPrimary },
})
