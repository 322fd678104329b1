import { memo } from 'react'
import { type GestureResponderEvent, StyleSheet, Text, View } from 'react-native'
import { useRedrawWhenMuteEnds } from '@/alerts/muteTimers'
import type { Channel } from '@/core/protocol'
import { LateBadge } from '@/home/LateBadge'
import { localDigits, t } from '@/i18n/text'
import { badgeNum, channelMentionCount } from '@/messaging/badgeRules'
import { ChannelGlyph } from '@/messaging/channels/ChannelGlyph'
import { ChannelNameText } from '@/messaging/channels/ChannelNameText'
import { isMuted } from '@/messaging/muteRules'
import { badgeStyles } from '@/ui/badgeStyles'
import { colors, fonts, textStyles } from '@/ui/theme'
import { RowBox } from './RowBox'

interface ChannelRowProps {
  channel: Channel
  serverMuted: boolean
  onPress: (channel: Channel) => void
  onLongPress?: (channel: Channel, event: GestureResponderEvent) => void
}

/** A channel to read and write in. */
export const ChannelRow = memo(function ChannelRow(props: ChannelRowProps) {
  const { channel, serverMuted, onPress, onLongPress } = props
  useRedrawWhenMuteEnds(channel.mutedUntil)
  const muted = isMuted(channel.mutedUntil)
  const unread = muted ? 0 : channel.unreadCount
  const mentions = channelMentionCount(channel, false)
  const color = unread || mentions ? colors.textHeading : muted ? colors.chMuted : colors.chName
  return (
    <RowBox
      notch={unread > 0}
      label={channel.name}
      onPress={() => onPress(channel)}
      onLongPress={onLongPress && ((event) => onLongPress(channel, event))}
    >
      <ChannelGlyph type={channel.type} color={color} />
      <ChannelNameText name={channel.name} style={[styles.name, { color }, unread > 0 && styles.unread]} />
      <View style={styles.gap} />
      {/* Their motion belongs to one channel. */}
      <LateBadge key={`@${channel.id}`} visible={mentions > 0} value={mentions} style={badgeStyles.pill}>
        <Text allowFontScaling={false} aria-label={t('chat.mentionTitle')} style={badgeStyles.count}>
          {`@${localDigits(mentions)}`}
        </Text>
      </LateBadge>
      <LateBadge
        key={channel.id}
        visible={unread > 0 && !serverMuted && !mentions}
        value={unread}
        style={badgeStyles.pill}
      >
        <Text allowFontScaling={false} style={badgeStyles.count}>
          {badgeNum(unread)}
        </Text>
      </LateBadge>
    </RowBox>
  )
})

const styles = StyleSheet.create({
  gap: { flexGrow: 1 },
  name: { ...textStyles.label, flexShrink: 1, minWidth: 0 },
  unread: { fontFamily: fonts.semibold },
})
