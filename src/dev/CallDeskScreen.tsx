import { router, useIsFocused } from 'expo-router'
import { useEffect } from 'react'
import { ScrollView, StyleSheet, Text, View } from 'react-native'
import { useShallow } from 'zustand/react/shallow'
import { VideoFrame } from '@/call-ui/VideoViews'
import { useCallPrefs } from '@/calls/callPrefs'
import { useCall } from '@/calls/callStore'
import { watchStream } from '@/calls/video/callVideo'
import { useVideoFrames } from '@/calls/video/videoFrames'
import { showCallVideo } from '@/calls/video/videoShown'
import { useChat } from '@/messaging/chats/chatStore'
import { streamUrl } from '@/platform/calls/streamUrls'
import { colors, textStyles } from '@/ui/theme'

/** Calls without their screens: a script in the page, or a hand in its console, holds them by `desk`. */
export function CallDeskScreen() {
  useEffect(() => {
    Object.assign(globalThis, {
      desk: {
        calls: useCall.getState,
        prefs: useCallPrefs.getState,
        chats: useChat.getState,
        video: useVideoFrames.getState,
        watchStream,
        setCalls: useCall.setState,
        setVideo: useVideoFrames.setState,
        streamUrl,
        open: router.push,
      },
    })
    return showCallVideo()
  }, [])
  // Under the call screen it would take time from it.
  return useIsFocused() && <Desk />
}

function Desk() {
  // Levels come ten times a second.
  const calls = useCall(
    useShallow(({ levels: _levels, selfLevel: _level, selfSpeaking: _speaking, ...state }) => state),
  )
  const frames = useVideoFrames((state) => state.frames)
  return (
    <ScrollView>
      {Object.entries(frames).map(([userId, uri]) => (
        <View key={userId} testID={`picture-${userId}`} style={styles.picture}>
          <VideoFrame uri={uri} />
        </View>
      ))}
      <Text testID="call-desk" style={styles.text}>
        {JSON.stringify(calls, null, 2)}
      </Text>
    </ScrollView>
  )
}

const styles = StyleSheet.create({
  picture: { width: 320, height: 240 },
  text: { ...textStyles.note, padding: 16, color: colors.textPrimary },
})
