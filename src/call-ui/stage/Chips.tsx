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

interface ChipsProps {
  person: CallParticipant
  isMe: boolean
  micOff: boolean
  mutedForMe: boolean
  /** The picture is a shared screen. */
  screen: boolean
  /** Of the tile; left out where there is room for everything. */
  width?: number
  style: StyleProp<AnimatedStyle<ViewStyle>>
}

/** Narrower tiles have room for a ping alone, or for no word beside the name. */
const PING_BELOW = 190
const DOT_BELOW = 130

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
export function Chips({ person, isMe, micOff, mutedForMe, screen, width = Infinity, style }: ChipsProps) {
  const name = isMe ? t('call.you') : person.name
  return (
    <Animated.View pointerEvents="none" style={[styles.row, style]}>
      <View style={styles.chip}>
        {screen && (
          <View style={styles.screen}>
            <Icon name="screen-share" size={11} color={colors.textHeading} />
          </View>
        )}
        {micOff && <Icon name="mic-off" size={13} color={colors.danger} />}
        {mutedForMe && <Icon name="mute" size={13} color={colors.danger} />}
        <OneLine style={[styles.name, dirStyle(writtenDir(name))]}>{name}</OneLine>
      </View>
      <StateChip person={person} width={width} />
    </Animated.View>
  )
}

function StateChip({ person, width }: { person: CallParticipant; width: number }) {
  const { userId, ringing } = person
  const ping = useCall(({ participants }) => participants.find((one) => one.userId === userId)?.ping ?? null)
  const state = width < DOT_BELOW ? null : chipState({ ...person, ping }, width < PING_BELOW)
  const text = state && stateText(state, ping)
  const dot = ringing ? callColors.waiting : DOTS[person.state]
  return (
    <View style={[styles.chip, state === 'ping' && styles.whole]}>
      <View style={[styles.dot, { backgroundColor: dot }]} />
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
    height: 24,
    paddingHorizontal: 8,
    borderRadius: 12,
    backgroundColor: washes.onPicture,
  },
  whole: { flexShrink: 0 },
  screen: { padding: 3, borderRadius: 6, backgroundColor: colors.danger },
  name: { ...textStyles.hint, fontFamily: fonts.semibold, flexShrink: 1, color: colors.textHeading },
  dot: { width: 7, height: 7, borderRadius: 4 },
  state: { ...textStyles.tiny, flexShrink: 1, color: colors.textPrimary },
})
