import { useFocusEffect, useLocalSearchParams, useNavigation } from 'expo-router'
import { useCallback, useEffect } from 'react'
import { StyleSheet, View } from 'react-native'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { CallMiniBar } from '@/call-ui/CallMiniBar'
import { later } from '@/core/later'
import { useCoverRelease } from '@/core/session/switchCover'
import { ChatsPane } from '@/home/chats/ChatsPane'
import { ServersPane } from '@/home/servers/ServersPane'
import { AudioPlayerBar } from '@/media/AudioPlayerBar'
import { useHomeTab } from '@/ui/homeTab'
import { colors } from '@/ui/theme'
import { useWaited } from '@/ui/useSettled'
import { BottomNav } from './BottomNav'
import { UpdateBanner } from './UpdateBanner'

const SERVERS_DELAY_MS = 1200
const CHAT_SCREEN_DELAY_MS = 500

/** The first screen behind the sign-in: the user's chats, and the servers beside them. */
export function HomeScreen() {
  const insets = useSafeAreaInsets()
  const tab = useHomeTab((state) => state.tab)
  // The first drawing is for the chats alone.
  const settled = useWaited(SERVERS_DELAY_MS)
  useCoverRelease()
  useChatScreenAhead()
  useBareAddress()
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

/**
 * An app that began at the address of another screen has lent that screen's parameters to this one below it.
 * They would stand in the address line once the user is back.
 */
function useBareAddress(): void {
  const navigation = useNavigation<{ setParams: (params: object) => void }>()
  const params = useLocalSearchParams()
  const lent = Object.keys(params)
    .filter((name) => params[name] !== undefined)
    .join()
  useFocusEffect(
    useCallback(() => {
      if (lent) navigation.setParams(Object.fromEntries(lent.split(',').map((name) => [name, undefined])))
    }, [navigation, lent]),
  )
}

/** So that the first chat opens as fast as the next. */
function useChatScreenAhead(): void {
  useEffect(() => later(CHAT_SCREEN_DELAY_MS, () => void import('@/chat/screen/ChatScreen')), [])
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: colors.bgSecondary },
  pane: { flex: 1, minHeight: 0 },
  hidden: { display: 'none' },
})
