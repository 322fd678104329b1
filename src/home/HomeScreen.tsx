import { useEffect, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { CallMiniBar } from '@/call-ui/CallMiniBar'
import { useCoverRelease } from '@/core/switchCover'
import { AudioPlayerBar } from '@/media/AudioPlayerBar'
import { BottomNav } from './BottomNav'
import { ChatsPane } from './ChatsPane'
import { useHomeTab } from '@/ui/homeTab'
import { colors } from '@/ui/theme'
import { ServersPane } from './ServersPane'
import { UpdateBanner } from './UpdateBanner'

const SERVERS_DELAY_MS = 1200
const CHAT_SCREEN_DELAY_MS = 500

/** The first screen behind the sign-in: the user's chats, and the servers beside them. */
export function HomeScreen() {
  const insets = useSafeAreaInsets()
  const tab = useHomeTab((state) => state.tab)
  const settled = useSettled()
  useCoverRelease()
  useChatScreenAhead()
  return (
    <View style={[styles.screen, { paddingTop: insets.top }]}>
      <UpdateBanner />
      <AudioPlayerBar />
      <View style={[styles.pane, tab !== 'dm' && styles.hidden]}>
        <ChatsPane active={tab === 'dm'} />
      </View>
      {(settled || tab === 'channels') && (
        <View style={[styles.pane, tab !== 'channels' && styles.hidden]}>
          <ServersPane active={tab === 'channels'} />
        </View>
      )}
      <CallMiniBar idle={false} />
      <BottomNav tab={tab} />
    </View>
  )
}

/** So that the first chat opens as fast as the next. */
function useChatScreenAhead(): void {
  useEffect(() => {
    const timer = setTimeout(() => void import('@/chat/screen/ChatScreen'), CHAT_SCREEN_DELAY_MS)
    return () => clearTimeout(timer)
  }, [])
}

/** The first drawing is for the chats alone. */
function useSettled(): boolean {
  const [settled, setSettled] = useState(false)
  useEffect(() => {
    const timer = setTimeout(() => setSettled(true), SERVERS_DELAY_MS)
    return () => clearTimeout(timer)
  }, [])
  return settled
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: colors.bgSecondary },
  pane: { flex: 1, minHeight: 0 },
  hidden: { display: 'none' },
})
