import { memo, useEffect, useRef } from 'react'
import { StyleSheet, View } from 'react-native'
import Svg, { Path } from 'react-native-svg'
import { BAR_STEP } from '@/messaging/messages/voiceWave'
import { TransitionView } from '@/platform/views/TransitionView'
import { transition } from '@/ui/motion/transition'
import { PLAYER_TICK_MS } from './glideRules'

export const WAVE_HEIGHT = 23
const BAR = 2

export const waveWidth = (count: number): number => Math.max(0, count * BAR_STEP - (BAR_STEP - BAR))

/** How many bars find room in so many px. */
export const barsWithin = (width: number): number => Math.floor((width + BAR_STEP - BAR) / BAR_STEP)

/** One path of upright strokes: as views, the bars would outnumber all others of a chat. */
function wavePath(heights: readonly number[]): string {
  return heights
    .map(
      (height, at) => `M${at * BAR_STEP + BAR / 2} ${(WAVE_HEIGHT - height) / 2 + BAR / 2}v${height - BAR}`,
    )
    .join('')
}

const Row = memo(function Row({ heights, color }: { heights: readonly number[]; color: string }) {
  const width = waveWidth(heights.length)
  return (
    <Svg width={width} height={WAVE_HEIGHT} viewBox={`0 0 ${width} ${WAVE_HEIGHT}`}>
      <Path d={wavePath(heights)} stroke={color} strokeWidth={BAR} strokeLinecap="round" />
    </Svg>
  )
})

interface WaveBarsProps {
  heights: readonly number[]
  /** The share that stands in the played colour, from the left. */
  fraction: number
  /** Whether the share follows the player: then it glides. */
  live: boolean
  played: string
  rest: string
}

export function WaveBars({ heights, fraction, live, played, rest }: WaveBarsProps) {
  const wasLive = useRef(live)
  const glides = live && wasLive.current
  useEffect(() => {
    wasLive.current = live
  })
  const hidden = (1 - fraction) * waveWidth(heights.length)
  const glide = transition('transform', glides ? PLAYER_TICK_MS : 0, 'linear')
  return (
    <View style={styles.bars}>
      {(live || fraction < 1) && <Row heights={heights} color={rest} />}
      {(live || fraction > 0) && (
        <View style={live && styles.over}>
          <TransitionView style={[styles.window, glide, { transform: [{ translateX: -hidden }] }]}>
            <TransitionView style={[glide, { transform: [{ translateX: hidden }] }]}>
              <Row heights={heights} color={played} />
            </TransitionView>
          </TransitionView>
        </View>
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  bars: { height: WAVE_HEIGHT, pointerEvents: 'none' },
  over: { ...StyleSheet.absoluteFill, overflow: 'hidden' },
  window: { overflow: 'hidden' },
})
