import { Redirect, useLocalSearchParams } from 'expo-router'
import { useCallback, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { ActiveCallBar } from '@/call-ui/CallBars'
import { ConversationHeader } from '@/chat/screen/ConversationHeader'
import type { SelectionActs } from '@/chat/screen/SelectionBar'
import { readId } from '@/core/unknownValues'
import { t } from '@/i18n/text'
import { AudioPlayerBar } from '@/media/AudioPlayerBar'
import { useOpenServer } from '@/servers/useOpenServer'
import { KeyboardSpace } from '@/ui/fields/KeyboardSpace'
import { useHeld } from '@/ui/motion/usePresence'
import { SlowSpinner } from '@/ui/SlowSpinner'
import { AppText } from '@/ui/text/AppText'
import { colors, textStyles } from '@/ui/theme'
import { ChannelHeader } from './ChannelHeader'
import { TextChannel } from './TextChannel'
import { useChannelFacts } from './useChannelFacts'
import { VoiceRoom } from './VoiceRoom'

/** The screen of one channel of a server: what is written there, or who talks. */
export function ChannelScreen() {
  const params = useLocalSearchParams<{ id: string; serverId: string }>()
  const channelId = readId(params.id)
  const serverId = readId(params.serverId)
  if (!channelId || !serverId) return <Redirect href="/" />
  return <ChannelPage key={channelId} channelId={channelId} serverId={serverId} />
}

function ChannelPage({ channelId, serverId }: { channelId: number; serverId: number }) {
  const isGone = useOpenServer(serverId)
  // A screen on its way out keeps showing what it showed.
  const channel = useHeld(useChannelFacts(serverId, channelId), !isGone)
  const [isSearching, setSearching] = useState(false)
  const [selection, setSelection] = useState<SelectionActs | null>(null)
  const toggleSearch = useCallback(() => setSearching((open) => !open), [])
  const closeSearch = useCallback(() => setSearching(false), [])
  return (
    <View style={styles.screen}>
      <KeyboardSpace hasBarRoom>
        <ConversationHeader selection={selection}>
          <ChannelHeader
            serverId={serverId}
            channel={channel}
            isSearching={isSearching}
            onSearch={toggleSearch}
          />
        </ConversationHeader>
        <ActiveCallBar />
        <AudioPlayerBar />
        {!channel ? (
          <NoChannel isKnown={channel === null} />
        ) : channel.type === 'voice' ? (
          <VoiceRoom
            channelId={channelId}
            name={channel.name}
            serverId={serverId}
            canConnect={channel.canConnect}
          />
        ) : (
          <TextChannel
            channel={channel}
            leaving={isGone}
            onSelection={setSelection}
            search={{ open: isSearching, onClose: closeSearch }}
          />
        )}
      </KeyboardSpace>
    </View>
  )
}

function NoChannel({ isKnown }: { isKnown: boolean }) {
  return (
    <View style={styles.nothing}>
      {isKnown ? <AppText style={styles.nothingText}>{t('channel.notFound')}</AppText> : <SlowSpinner />}
    </View>
  )
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: colors.bgPrimary },
  nothing: { flex: 1, alignItems: 'center', justifyContent: 'center', padding: 24 },
  nothingText: { ...textStyles.body, color: colors.textMuted },
})
