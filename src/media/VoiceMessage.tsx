import { StyleSheet, Text, View } from 'react-native'
import Svg, { Path } from 'react-native-svg'
import { dirStyle } from '@/i18n/direction'
import { formatDuration } from '@/i18n/format'
import { t } from '@/i18n/text'
import type { Message } from '@/messaging/messages/records'
import {
  BAR_STEP,
  barHeights,
  bubbleBarCount,
  voiceDurationOf,
  voiceWaveOf,
} from '@/messaging/messages/voiceWave'
import { colors, fonts, whiteA } from '@/ui/theme'
import { AudioDisc } from './AudioDisc'

const TALLEST = 20
const BAR = 2

/** One path of upright strokes: as views, the bars would outnumber all others of a chat. */
function wavePath(heights: readonly number[]): string {
  return heights
    .map((height, at) => `M${at * BAR_STEP + BAR / 2} ${(TALLEST - height) / 2 + BAR / 2}v${height - BAR}`)
    .join('')
}

export function VoiceMessage({ message, isOwn }: { message: Message; isOwn: boolean }) {
  const duration = voiceDurationOf(message)
  const count = bubbleBarCount(duration)
  const heights = barHeights(voiceWaveOf(message), count, TALLEST)
  const width = count * BAR_STEP
  return (
    <View style={styles.row}>
      <AudioDisc message={message} isOwn={isOwn} label={t('player.voiceMessage')} />
      <View style={styles.words}>
        <Svg width={width} height={TALLEST} viewBox={`0 0 ${width} ${TALLEST}`}>
          <Path
            d={wavePath(heights)}
            stroke={isOwn ? whiteA(0.75) : colors.accent}
            strokeWidth={BAR}
            strokeLinecap="round"
          />
        </Svg>
        <Text style={[styles.time, { color: isOwn ? whiteA(0.75) : colors.textMuted }, dirStyle('ltr')]}>
          {duration ? formatDuration(duration) : ' '}
        </Text>
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  words: { gap: 3 },
  time: { fontFamily: fonts.regular, fontSize: 10.5 },
})
