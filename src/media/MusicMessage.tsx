import { memo, useEffect, useRef } from 'react'
import { type GestureResponderEvent, Pressable, StyleSheet, Text, View } from 'react-native'
import { dirStyle, langDir, writtenDir } from '@/i18n/direction'
import { formatFileSize } from '@/i18n/format'
import { t } from '@/i18n/text'
import type { Message } from '@/messaging/messages/records'
import { TransitionView } from '@/platform/views/TransitionView'
import { PressScale } from '@/ui/motion/PressScale'
import { transition } from '@/ui/motion/transition'
import { textAt } from '@/ui/text/textAt'
import { colors, fonts, ofSize, textStyles, whiteA } from '@/ui/theme'
import { AudioDisc } from './AudioDisc'
import { PLAYER_TICK_MS, playedShare } from './glideRules'
import { audioUrlOf, useMessageTrack } from './messageTrack'
import { usePlayer } from './playerStore'
import { pressedAt } from './pressedAt'
import { useAudioMeta } from './tags/audioMeta'
import { formatTrackTime, seekTarget, trackLabels } from './trackRules'

interface MusicMessageProps {
  message: Message
  isOwn: boolean
  /** Kept free at the end of the last line, in px. */
  endRoom: number
}

export const MusicMessage = memo(function MusicMessage({ message, isOwn, endRoom }: MusicMessageProps) {
  const { fileName, fileSize, senderName } = message
  const url = audioUrlOf(message)
  const { current, playing, position, ...track } = useMessageTrack(message)
  const tags = useAudioMeta((state) => state.tags[url])
  const measured = useAudioMeta((state) => state.durations[url])
  useEffect(() => useAudioMeta.getState().request(url, fileName, fileSize), [url, fileName, fileSize])

  const { title, artist } = trackLabels({ kind: 'music', fileName, senderName }, tags)
  const duration = track.duration || measured || tags?.durationSec || 0
  const length = duration > 0 ? formatTrackTime(duration) : ''
  const time = current
    ? [formatTrackTime(position), length].filter(Boolean).join(' / ')
    : length || formatFileSize(fileSize)
  const label = t(playing ? 'chat.pauseTrack' : 'chat.playTrack', { title })
  const play = () => usePlayer.getState().playMessage(message)
  const muted = { color: isOwn ? whiteA(0.75) : colors.textMuted }
  return (
    <PressScale scaleTo={0.98} accessible={false} tabIndex={-1} onPress={play} style={styles.card}>
      <AudioDisc
        playing={playing}
        loading={playing && position === 0 && track.duration === 0}
        isOwn={isOwn}
        label={label}
        onPress={play}
      />
      <View style={styles.words}>
        <Text
          numberOfLines={1}
          style={[
            styles.title,
            { color: isOwn ? colors.bubbleMineText : colors.textPrimary },
            textAt('left', writtenDir(title)),
          ]}
        >
          {title}
        </Text>
        {current && (
          <ProgressBar fraction={playedShare(position, duration)} duration={duration} isOwn={isOwn} />
        )}
        <View style={[styles.under, { paddingRight: endRoom && endRoom + 8 }]}>
          {artist !== '' && (
            <Text
              numberOfLines={1}
              style={[styles.small, styles.artist, muted, dirStyle(writtenDir(artist))]}
            >
              {artist}
            </Text>
          )}
          {artist !== '' && time !== '' && <Text style={[styles.small, muted]}>·</Text>}
          <Text
            numberOfLines={1}
            style={[styles.small, styles.time, muted, dirStyle(current || length ? 'ltr' : langDir())]}
          >
            {time || ' '}
          </Text>
        </View>
      </View>
    </PressScale>
  )
})

interface ProgressBarProps {
  fraction: number
  duration: number
  isOwn: boolean
}

function ProgressBar({ fraction, duration, isOwn }: ProgressBarProps) {
  const bar = useRef<View>(null)
  const seek = async (event: GestureResponderEvent) => {
    const at = duration > 0 ? await pressedAt(bar.current, event) : null
    if (at) usePlayer.getState().seek(seekTarget(at.x, at.width, duration))
  }
  return (
    <Pressable
      ref={bar}
      accessible={false}
      tabIndex={-1}
      hitSlop={{ top: 8, bottom: 8 }}
      onPress={(event) => void seek(event)}
      style={[styles.bar, { backgroundColor: isOwn ? whiteA(0.2) : colors.border }]}
    >
      <TransitionView
        style={[
          styles.fill,
          { backgroundColor: isOwn ? whiteA(0.8) : colors.accent, transform: [{ scaleX: fraction }] },
        ]}
      />
    </Pressable>
  )
}

const styles = StyleSheet.create({
  card: { width: 240, maxWidth: '100%', flexDirection: 'row', alignItems: 'center', gap: 10 },
  words: { flex: 1, gap: 2 },
  title: { ...textStyles.note, fontFamily: fonts.medium },
  bar: { height: 3, marginTop: 5, marginBottom: 1, borderRadius: 1.5, overflow: 'hidden' },
  fill: {
    ...StyleSheet.absoluteFill,
    transformOrigin: 'left',
    pointerEvents: 'none',
    ...transition('transform', PLAYER_TICK_MS, 'linear'),
  },
  under: { flexDirection: 'row', gap: 4 },
  artist: { flexShrink: 1 },
  time: { flexShrink: 0 },
  small: { fontFamily: fonts.regular, ...ofSize(10.5) },
})
