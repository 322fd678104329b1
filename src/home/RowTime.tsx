import { StyleSheet } from 'react-native'
import { serviceNow } from '@/core/serviceTime'
import { formatRelative } from '@/i18n/format'
import { OneLine } from '@/ui/text/OneLine'
import { colors, textStyles } from '@/ui/theme'
import { useAsTimePasses } from '@/ui/useAsTimePasses'

/** When a chat was last written in. It stays true while the row around it is not drawn again. */
export function RowTime({ time }: { time: string }) {
  const label = useAsTimePasses(() => formatRelative(time, serviceNow()))
  return <OneLine style={styles.time}>{label}</OneLine>
}

const styles = StyleSheet.create({
  time: { ...textStyles.hint, color: colors.textMuted },
})
