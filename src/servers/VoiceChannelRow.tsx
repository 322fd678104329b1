import { memo } from 'react'
import { type GestureResponderEvent, StyleSheet, Text, View } from 'react-native'
import type { Channel } from '@/core/protocol'
import { isolateLtr } from '@/i18n/direction'
import { localDigits } from '@/i18n/text'
import { ChannelGlyph } from '@/messaging/channels/ChannelGlyph'
import { ChannelNameText } from '@/messaging/channels/ChannelNameText'
import { colors, fonts, textStyles } from '@/ui/theme'
import { RowBox } from './RowBox'

interface VoiceChannelRowProps {
  channel: Channel
  /** How many people sit in it. */
  count: number
  /** The user's own call is there. */
  active: boolean
  /** The user may not join. */
  locked: boolean
  onPress: (channel: Channel) => void
  onLongPress?: (channel: Channel, event: GestureResponderEvent) => void
}

/** A channel to talk in. The people in it are rows of their own. */
export const VoiceChannelRow = memo(function VoiceChannelRow(props: VoiceChannelRowProps) {
  const { channel, count, active, locked, onPress, onLongPress } = props
  const seats = channel.userLimit
  const color = active ? colors.textHeading : colors.chName
  return (
    <RowBox
      active={active}
      label={channel.name}
      onPress={() => onPress(channel)}
      onLongPress={onLongPress && ((event) => onLongPress(channel, event))}
    >
      <ChannelGlyph type="voice" color={color} locked={locked && !active} />
      <ChannelNameText name={channel.name} style={[styles.name, { color }]} />
      <View style={styles.gap} />
      {seats > 0 && count > 0 && (
        <Text allowFontScaling={false} style={styles.seats}>
          {isolateLtr(`${localDigits(count)}/${localDigits(seats)}`)}
        </Text>
      )}
    </RowBox>
  )
})

const styles = StyleSheet.create({
  gap: { flexGrow: 1 },
  name: { ...textStyles.label, flexShrink: 1, minWidth: 0 },
  seats: { ...textStyles.hint, fontFamily: fonts.medium, color: colors.chName },
})
