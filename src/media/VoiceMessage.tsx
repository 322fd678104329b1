import { memo, useMemo, useRef } from 'react'
import { type GestureResponderEvent, Pressable, StyleSheet, Text, View } from 'react-native'
import { dirStyle } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { useChat } from '@/messaging/chats/chatStore'
import type { Message } from '@/messaging/messages/records'
import {
  barHeights,
  bubbleBarCount,
  isUnplayedVoice,
  voiceDurationOf,
  voiceWaveOf,
} from '@/messaging/messages/voiceWave'
import { adjustable } from '@/ui/fields/adjustable'
import { clamp } from '@/ui/motion/motionRules'
import { PressScale } from '@/ui/motion/PressScale'
import { steadyDigits } from '@/ui/text/steadyDigits'
import { accentA, colors, fonts, ofSize, textStyles, whiteA } from '@/ui/theme'
import { AudioDisc } from './AudioDisc'
import { playedShare } from './glideRules'
import { useVoicePlayed } from './heardVoiceNotes'
import { audioUrlOf, useMessageTrack } from './messageTrack'
import { usePlayer } from './playerStore'
import { pressedAt } from './pressedAt'
import { useAudioMeta } from './tags/audioMeta'
import { formatRate, formatTrackTime, seekTarget } from './trackRules'
import { barsWithin, WAVE_HEIGHT, WaveBars, waveWidth } from './WaveBars'

const STEP_SEC = 5
/** Of the disc and the gap behind it. */
const BESIDE_WAVE = 50

const LOOK = {
  own: { played: colors.bubbleMineText, rest: whiteA(0.4), text: whiteA(0.75), dot: whiteA(0.85) },
  other: { played: colors.accent, rest: whiteA(0.22), text: colors.textMuted, dot: colors.accent },
}

interface VoiceMessageProps {
  message: Message
  isOwn: boolean
  /** How wide it may be, in px. */
  room: number
}

/** A note that someone has still to hear: the user, or whom they sent it to. */
function useIsUnplayed(message: Message, isOwn: boolean): boolean {
  const { id, channelId, conversationId } = message
  const channel = typeof conversationId !== 'number' && typeof channelId === 'number'
  const channelPlayed = useVoicePlayed((state) => channel && id in state.ids)
  const receiptsOn = useChat((state) => state.user?.readReceipts !== false)
  const saved = useChat(
    (state) => isOwn && state.conversations.some((row) => row.isSaved && row.id === conversationId),
  )
  return isUnplayedVoice(message, { mine: isOwn, channel, saved, receiptsOn, channelPlayed })
}

export const VoiceMessage = memo(function VoiceMessage({ message, isOwn, room }: VoiceMessageProps) {
  const { current, playing, position, duration, rate } = useMessageTrack(message)
  const url = audioUrlOf(message)
  const measured = useAudioMeta((state) => state.durations[url])
  const told = voiceDurationOf(message)
  const total = duration || told || measured || 0
  const unplayed = useIsUnplayed(message, isOwn)
  const look = isOwn ? LOOK.own : LOOK.other

  const count = Math.min(bubbleBarCount(told || measured || duration), barsWithin(room - BESIDE_WAVE))
  const { meta } = message
  const heights = useMemo(() => barHeights(voiceWaveOf({ meta }), count, WAVE_HEIGHT), [meta, count])
  const width = waveWidth(count)
  const isNew = unplayed && !isOwn
  const fraction = current ? playedShare(position, total) : Number(isNew)

  const wave = useRef<View>(null)
  const { playMessage, seek, cycleRate } = usePlayer.getState()
  const press = async (event: GestureResponderEvent) => {
    const at = current && total > 0 ? await pressedAt(wave.current, event) : null
    if (at) seek(seekTarget(at.x, at.width, total))
    else playMessage(message)
  }
  return (
    <View style={[styles.row, { width: width + BESIDE_WAVE }]}>
      <AudioDisc
        playing={playing}
        isOwn={isOwn}
        label={t(playing ? 'chat.pause' : 'chat.play')}
        onPress={() => playMessage(message)}
      />
      <View style={styles.words}>
        <Pressable
          {...adjustable({
            label: t('player.voiceMessage'),
            now: current ? position : 0,
            max: total,
            onStep: (steps) => current && total > 0 && seek(clamp(position + steps * STEP_SEC, 0, total)),
          })}
          ref={wave}
          hitSlop={{ top: 6, bottom: 4 }}
          onPress={(event) => void press(event)}
        >
          <WaveBars
            heights={heights}
            fraction={fraction}
            live={current}
            played={look.played}
            rest={look.rest}
          />
        </Pressable>
        <View style={styles.meta}>
          <Text style={[styles.time, steadyDigits(), { color: look.text }, dirStyle('ltr')]}>
            {current || total > 0 ? formatTrackTime(current ? position : total) : '…'}
          </Text>
          {unplayed && (
            <View
              role="img"
              aria-label={t('player.voiceUnplayed')}
              style={[styles.dot, { backgroundColor: look.dot }]}
            />
          )}
          {current && <RatePill rate={rate} isOwn={isOwn} onPress={cycleRate} />}
        </View>
      </View>
    </View>
  )
})

function RatePill({ rate, isOwn, onPress }: { rate: number; isOwn: boolean; onPress: () => void }) {
  const text = formatRate(rate)
  const color = isOwn ? colors.bubbleMineText : rate === 1 ? colors.textSecondary : colors.accent
  return (
    <PressScale
      scaleTo={0.9}
      hitSlop={8}
      accessibilityRole="button"
      accessibilityLabel={`${t('player.speed')} ${text}`}
      onPress={onPress}
      style={[styles.rate, { backgroundColor: isOwn ? whiteA(0.18) : accentA(0.14) }]}
    >
      <Text allowFontScaling={false} style={[styles.rateText, { color }]}>
        {text}
      </Text>
    </PressScale>
  )
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  words: { flex: 1, gap: 2 },
  meta: { flexDirection: 'row', alignItems: 'center', minHeight: 16, gap: 6 },
  time: { ...textStyles.tiny, fontFamily: fonts.regular },
  dot: { width: 6, height: 6, borderRadius: 3 },
  rate: { height: 16, justifyContent: 'center', paddingHorizontal: 6, borderRadius: 8 },
  rateText: { fontFamily: fonts.bold, ...ofSize(10.5), lineHeight: 16 },
})
