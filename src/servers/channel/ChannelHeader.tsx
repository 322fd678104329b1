import { memo } from 'react'
import { StyleSheet, View } from 'react-native'
import { HeaderButton } from '@/chat/HeaderButton'
import { t } from '@/i18n/text'
import { ChannelGlyph } from '@/messaging/channels/ChannelGlyph'
import { channelNameDir } from '@/messaging/channels/channelNameRules'
import { ChannelNameText } from '@/messaging/channels/ChannelNameText'
import { ChannelPinsButton } from '@/servers/pins/ChannelPinsButton'
import { useBackToServer } from '@/servers/useBackToServer'
import { useOpenScreen } from '@/ui/openGates'
import { textAt } from '@/ui/text/textAt'
import { colors, fonts, textStyles } from '@/ui/theme'
import { ChannelSubline } from './ChannelSubline'
import type { ChannelFacts } from './useChannelFacts'

interface ChannelHeaderProps {
  serverId: number
  channel: ChannelFacts | null | undefined
  isSearching: boolean
  onSearch: () => void
}

export const ChannelHeader = memo(function ChannelHeader({
  serverId,
  channel,
  isSearching,
  onSearch,
}: ChannelHeaderProps) {
  const openScreen = useOpenScreen()
  const goBack = useBackToServer(serverId)
  const openMembers = () => openScreen({ pathname: '/server-members', params: { id: String(serverId) } })
  return (
    <>
      <HeaderButton icon="back" size={22} label={t('channel.back')} onPress={goBack} />
      <View style={styles.title} testID="channel-title">
        {channel && <ChannelGlyph type={channel.type} size={22} color={colors.textSecondary} />}
        <View style={styles.words}>
          <ChannelNameText
            name={channel?.name}
            style={[styles.name, textAt('left', channelNameDir(channel?.name))]}
          />
          {channel && <ChannelSubline channelId={channel.id} description={channel.description} />}
        </View>
      </View>
      {channel && channel.type !== 'voice' && (
        <>
          <ChannelPinsButton serverId={serverId} channelId={channel.id} />
          <ChannelSearchButton open={isSearching} onPress={onSearch} />
        </>
      )}
      <HeaderButton icon="users" label={t('srv.manage.members')} onPress={openMembers} />
    </>
  )
})

function ChannelSearchButton({ open, onPress }: { open: boolean; onPress: () => void }) {
  return <HeaderButton icon="search" label={t('channel.searchMessages')} active={open} onPress={onPress} />
}

const styles = StyleSheet.create({
  title: { flex: 1, minWidth: 0, flexDirection: 'row', alignItems: 'center', gap: 8 },
  words: { flex: 1, minWidth: 0 },
  name: { ...textStyles.label, fontFamily: fonts.semibold, color: colors.textHeading },
})
