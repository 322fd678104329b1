import { useEffect, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import type { MusicState, MusicTrack } from '@/core/protocol'
import { serviceNow } from '@/core/serviceTime'
import { localDigits } from '@/i18n/text'
import { foreground } from '@/platform/device/foreground'
import { OneLine } from '@/ui/text/OneLine'
import { steadyDigits } from '@/ui/text/steadyDigits'
import { colors, textStyles } from '@/ui/theme'
import { clock, positionNow, progressRunning } from './musicCardRules'

interface SongProgressProps {
  track: MusicTrack
  state: MusicState | undefined
}

/** How far the song has come. It ticks only while the song moves and somebody may look. */
export function SongProgress({ track, state }: SongProgressProps) {
  const { durationMs = 0 } = track
  const [now, setNow] = useState(serviceNow)
  const [inFront, setInFront] = useState(foreground.isActive)
  useEffect(
    () =>
      foreground.listen((active) => {
        setInFront(active)
        setNow(serviceNow())
      }),
    [],
  )
  const runs = inFront && progressRunning(track, state, now)
  useEffect(() => {
    if (!runs) return
    const timer = setInterval(() => setNow(serviceNow()), 1000)
    return () => clearInterval(timer)
  }, [runs, state])

  if (durationMs <= 0) return null
  const position = positionNow(track, state, now)
  const share = Math.min(1, Math.max(0, position / durationMs))
  return (
    <View testID="song-progress" style={styles.row}>
      <Time ms={position} />
      <View style={styles.bar}>
        <View style={[styles.done, { width: `${share * 100}%` }]} />
      </View>
      <Time ms={durationMs} />
    </View>
  )
}

const Time = ({ ms }: { ms: number }) => (
  <OneLine style={[styles.time, steadyDigits()]}>{localDigits(clock(ms))}</OneLine>
)

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 8, marginTop: 4 },
  bar: { flex: 1, height: 4, borderRadius: 2, overflow: 'hidden', backgroundColor: colors.bgTertiary },
  done: { height: 4, borderRadius: 2, backgroundColor: colors.accent },
  time: { ...textStyles.tiny, maxWidth: 72, color: colors.textMuted },
})
