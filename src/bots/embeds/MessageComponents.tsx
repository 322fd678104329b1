import { StyleSheet, View } from 'react-native'
import { clickErrorKey } from '@/i18n/codeTexts'
import { type BotMessage, takesPresses, usePress } from '../usePress'
import { ComponentButton } from './ComponentButton'
import { ComponentMenu } from './ComponentMenu'
import { rowsOf } from './componentRules'

interface MessageComponentsProps {
  m: BotMessage
  width: number
  live: boolean
}

/** The buttons and menus under an app's message. */
export function MessageComponents({ m, width, live }: MessageComponentsProps) {
  const presses = usePress(m, clickErrorKey)
  const rows = rowsOf(m)
  if (rows.length === 0) return null
  const usable = live && takesPresses(m)
  return (
    <View style={[styles.rows, { width }]}>
      {rows.map(({ components }, at) => (
        <View key={at} style={styles.row}>
          {components.map((part, place) =>
            part.type === 2 ? (
              <ComponentButton key={place} button={part} usable={usable} {...presses} />
            ) : (
              <ComponentMenu key={`${place}:${part.custom_id}`} menu={part} usable={usable} {...presses} />
            ),
          )}
        </View>
      ))}
    </View>
  )
}

const styles = StyleSheet.create({
  rows: { gap: 6, marginVertical: 4 },
  row: { flexDirection: 'row', flexWrap: 'wrap', gap: 6 },
})
