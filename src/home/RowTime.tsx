import { useSyncExternalStore } from 'react'
import { StyleSheet } from 'react-native'
import { formatRelative } from '@/i18n/format'
import { OneLine } from '@/ui/text/OneLine'
import { colors, textStyles } from '@/ui/theme'

const TICK_MS = 15_000

const listeners = new Set<() => void>()
let clock: ReturnType<typeof setInterval> | undefined

function listen(listener: () => void): () => void {
  listeners.add(listener)
  clock ??= setInterval(() => {
    for (const tell of listeners) tell()
  }, TICK_MS)
  return () => {
    listeners.delete(listener)
    if (listeners.size > 0) return
    clearInterval(clock)
    clock = undefined
  }
}

/** When a chat was last written in. It stays true while the row around it is not drawn again. */
export function RowTime({ time }: { time: string }) {
  const label = useSyncExternalStore(listen, () => formatRelative(time))
  return <OneLine style={styles.time}>{label}</OneLine>
}

const styles = StyleSheet.create({
  time: { ...textStyles.hint, color: colors.textMuted },
})
