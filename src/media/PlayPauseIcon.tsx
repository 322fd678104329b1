import { StyleSheet, View } from 'react-native'
import { TransitionView } from '@/platform/views/TransitionView'
import { Icon } from '@/ui/Icon'
import { duration } from '@/ui/motion/motion'
import { transition } from '@/ui/motion/transition'

interface PlayPauseProps {
  playing: boolean
  color: string
  size?: number
}

/** How a glyph stands while the other one shows. */
interface Away {
  scale: number
  turn: number
}

const glyph = (shown: boolean, { scale, turn }: Away) => ({
  opacity: shown ? 1 : 0,
  transform: [{ scale: shown ? 1 : scale }, { rotate: `${shown ? 0 : turn}deg` }],
})

function Glyphs({ playing, color, size, box, away }: Required<PlayPauseProps> & { box: number; away: Away }) {
  const { scale, turn } = away
  return (
    <View style={{ width: box, height: box, pointerEvents: 'none' }}>
      <TransitionView style={[styles.glyph, styles.change, glyph(!playing, { scale, turn })]}>
        {/* A triangle's weight lies to its left. */}
        <View style={{ marginLeft: Math.round(size * 0.12) }}>
          <Icon name="play" size={size} color={color} />
        </View>
      </TransitionView>
      <TransitionView style={[styles.glyph, styles.change, glyph(playing, { scale, turn: -turn })]}>
        <Icon name="pause" size={size} color={color} />
      </TransitionView>
    </View>
  )
}

/** For the player's own controls. */
export const PlayPauseIcon = ({ playing, color, size = 18 }: PlayPauseProps) => (
  <Glyphs playing={playing} color={color} size={size} box={size} away={{ scale: 0.55, turn: 60 }} />
)

/** For the sounds in messages. */
export const PlayPause = ({ playing, color, size = 18 }: PlayPauseProps) => (
  <Glyphs playing={playing} color={color} size={size} box={size + 4} away={{ scale: 0.5, turn: 45 }} />
)

const styles = StyleSheet.create({
  glyph: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center' },
  change: transition('all', duration.short),
})
