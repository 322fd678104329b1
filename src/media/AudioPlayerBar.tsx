import { StyleSheet, View } from 'react-native'
import { writtenDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { IconButton } from '@/ui/IconButton'
import { entering } from '@/ui/motion/layoutMotion'
import { easing } from '@/ui/motion/motion'
import { MotionScope, Moving } from '@/ui/motion/Moving'
import { PressScale } from '@/ui/motion/PressScale'
import { Reveal } from '@/ui/motion/Reveal'
import { PressRow } from '@/ui/PressRow'
import { OneLine } from '@/ui/text/OneLine'
import { textAt } from '@/ui/text/textAt'
import { colors, fonts, ofSize } from '@/ui/theme'
import { playedShare } from './glideRules'
import { usePlayer } from './playerStore'
import { PlayPauseIcon } from './PlayPauseIcon'
import { ProgressLine } from './ProgressLine'
import { stepIndex } from './queueRules'
import { RateButton } from './RateButton'
import { useAudioMeta } from './tags/audioMeta'
import { type Track, trackLabels } from './trackRules'

/** The track of the player, on every screen that places it. */
export function AudioPlayerBar() {
  const track = usePlayer((state) => state.track)
  return (
    <Reveal visible={track !== null} from="top">
      {track && <Bar track={track} />}
    </Reveal>
  )
}

const titleIn = entering({ opacity: { from: 0, to: 1, run: { duration: 180, easing: easing.outQuint } } })

function Bar({ track }: { track: Track }) {
  const playing = usePlayer((state) => state.playing)
  const hasNext = usePlayer((state) => stepIndex(state.queue, track.key, 1) >= 0)
  const { toggle, next, stop } = usePlayer.getState()
  return (
    <View testID="player-bar" style={styles.bar}>
      <PressScale
        scaleTo={0.86}
        hitSlop={6}
        accessibilityRole="button"
        accessibilityLabel={t(playing ? 'player.pause' : 'player.play')}
        onPress={toggle}
        style={styles.button}
      >
        <PlayPauseIcon playing={playing} color={colors.accent} />
      </PressScale>
      <MotionScope>
        <Moving key={track.key} entering={titleIn} style={styles.title}>
          <Title track={track} />
        </Moving>
      </MotionScope>
      {track.kind === 'voice' && <RateButton textSize={10.5} style={styles.rate} />}
      <IconButton
        icon="skip-forward"
        label={t('player.next')}
        size={17}
        disabled={!hasNext}
        onPress={next}
        style={[styles.button, !hasNext && styles.off]}
      />
      <IconButton
        icon="close"
        label={t('common.close')}
        size={18}
        color={colors.textMuted}
        onPress={stop}
        style={styles.button}
      />
      <Progress />
    </View>
  )
}

function Title({ track }: { track: Track }) {
  const tags = useAudioMeta((state) => state.tags[track.url])
  const { title, artist } = trackLabels(track, tags)
  return (
    <PressRow
      accessibilityRole="button"
      accessibilityLabel={t('player.details', { title })}
      onPress={usePlayer.getState().openSheet}
      style={styles.titlePress}
    >
      <OneLine style={[styles.name, textAt('left', writtenDir(title))]}>{title}</OneLine>
      {artist !== '' && (
        <OneLine style={[styles.artist, textAt('left', writtenDir(artist))]}>{artist}</OneLine>
      )}
    </PressRow>
  )
}

function Progress() {
  const share = usePlayer(({ position, duration }) => playedShare(position, duration))
  const playing = usePlayer((state) => state.playing)
  const duration = usePlayer((state) => state.duration)
  const rate = usePlayer((state) => state.rate)
  return <ProgressLine share={share} playing={playing} duration={duration} rate={rate} />
}

const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    minHeight: 46,
    gap: 4,
    paddingHorizontal: 6,
    borderBottomWidth: 1,
    borderBottomColor: colors.borderSubtle,
    backgroundColor: colors.bgSecondary,
  },
  button: { width: 36, height: 36, alignItems: 'center', justifyContent: 'center', borderRadius: 10 },
  off: { opacity: 0.35 },
  title: { flex: 1, minWidth: 0 },
  titlePress: {
    justifyContent: 'center',
    height: 40,
    paddingHorizontal: 6,
    borderRadius: 10,
    overflow: 'hidden',
  },
  name: { fontFamily: fonts.semibold, ...ofSize(12.5), color: colors.textPrimary },
  artist: { fontFamily: fonts.regular, ...ofSize(10.5), color: colors.textMuted },
  rate: {
    minWidth: 34,
    height: 24,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 6,
    borderWidth: 1,
    borderColor: colors.border,
    borderRadius: 8,
  },
})
