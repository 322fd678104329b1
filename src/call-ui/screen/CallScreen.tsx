import { useIsFocused } from 'expo-router'
import { useEffect, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import type { Call } from '@/calls/callState'
import { isLineAway, useCall } from '@/calls/callStore'
import { anyScreenShare, useVideoFrames } from '@/calls/video/videoFrames'
import { showCallVideo } from '@/calls/video/videoShown'
import { useMouseMoves } from '@/platform/device/mouseMoves'
import { useScreenReader } from '@/platform/device/screenReader'
import { keepAwake } from '@/platform/media/keepAwake'
import { useRotation } from '@/ui/motion/rotation'
import { colors } from '@/ui/theme'
import { useLatest } from '@/ui/useLatest'
import { ParticipantSheet } from '../sheets/ParticipantSheet'
import { RouteSheet } from '../sheets/RouteSheet'
import { chromeAutoHides } from '../stage/layoutRules'
import { useFullSize } from '../useFullSize'
import { CallVideoViewer } from '../viewer/CallVideoViewer'
import { CallControls } from './CallControls'
import { CallHeader } from './CallHeader'
import { CallStage } from './CallStage'
import { ChromeBlock } from './ChromeBlock'
import { useCallEnd } from './useCallEnd'
import { useChrome, useChromeTimer, useOverVideo } from './useChrome'
import { useMenuPerson, usePinnedVideo } from './usePicked'
import { useRouteChoice } from './useRouteChoice'
import { useStageLayout } from './useStageLayout'
import { useStagePeople } from './useStagePeople'

const LEAVING_MS = 400

/** The one running call, full screen. */
export function CallScreen() {
  const call = useCall((state) => state.call)
  useCallEnd(call === null)
  return <View style={styles.screen}>{call && <RunningCall call={call} />}</View>
}

/** Video is fetched only while it can be seen, and keeps the display on; a shared screen may be looked at sideways. */
function useVideoInSight(isShown: boolean): void {
  const isFocused = useIsFocused()
  useEffect(() => {
    if (!isFocused) return
    const release = showCallVideo()
    // Until the screen has left: faces would take the place of the pictures on the way.
    return () => void setTimeout(release, LEAVING_MS)
  }, [isFocused])
  useEffect(() => (isFocused && isShown ? keepAwake() : undefined), [isFocused, isShown])
  const turns = useVideoFrames(({ sizes }) => anyScreenShare(sizes)) && isFocused
  useRotation(turns, 'call')
}

function RunningCall({ call }: { call: Call }) {
  const insets = useSafeAreaInsets()
  const { view, size, isMeasured } = useFullSize()
  const [headerH, setHeaderH] = useState(0)
  const [controlsH, setControlsH] = useState(0)

  const chrome = useChrome()
  const screenReader = useScreenReader()
  const { myId, people, placed, sharers } = useStagePeople(call)
  const stage = useStageLayout({
    people: placed,
    sharers,
    size,
    insets,
    headerH,
    controlsH,
    chromeShown: chrome.isShown,
  })
  const { mode, big, focus } = stage.layout
  const menu = useMenuPerson()
  const pinned = usePinnedVideo()
  const route = useRouteChoice()
  useVideoInSight(placed.some(({ video }) => video))

  // A picture that stands still must say why.
  const isCalm = useCall((state) => state.phase === 'active' && !state.interrupted && !isLineAway(state))
  const isAtMouse = useMouseMoves()
  const mayHide = chromeAutoHides({
    mode,
    bigHasVideo: placed.some(({ id, video }) => id === big && video),
    screenReader,
    held: !isCalm || isAtMouse || menu.person !== null || pinned.pin !== null,
    focusSideways: focus !== null && size.w > size.h,
  })
  useChromeTimer(chrome, mayHide)
  const overVideo = useOverVideo(mode === 'duo')
  const swap = useLatest(() => {
    stage.swap()
    chrome.touch()
  })

  return (
    <View {...view} style={StyleSheet.absoluteFill}>
      {isMeasured && headerH > 0 && controlsH > 0 && (
        <CallStage
          people={people}
          myId={myId}
          layout={stage.layout}
          slotsBefore={stage.slotsBefore}
          corner={stage.corner}
          screenH={size.h}
          insetTop={headerH}
          insetBottom={controlsH}
          chrome={chrome.progress}
          chromeShown={chrome.isShown}
          stageOpensVideo={screenReader}
          onSnap={stage.snap}
          onSwap={swap}
          onDragStart={chrome.touch}
          onStagePress={chrome.toggle}
          onOpenVideo={pinned.open}
          onMenu={menu.open}
          onFocus={mode === 'grid' && people.length > 1 ? stage.focusOn : undefined}
        />
      )}
      <ChromeBlock edge="top" chrome={chrome} overVideo={overVideo} onHeight={setHeaderH}>
        <CallHeader call={call} onTouch={chrome.touch} />
      </ChromeBlock>
      <ChromeBlock edge="bottom" chrome={chrome} overVideo={overVideo} onHeight={setControlsH}>
        <CallControls onRoute={() => void route.choose()} onTouch={chrome.touch} />
      </ChromeBlock>
      <CallVideoViewer pin={pinned.pin} onClose={pinned.close} />
      <ParticipantSheet person={menu.person} onClose={menu.close} />
      <RouteSheet rows={route.rows} onPick={route.pick} onClose={route.close} />
    </View>
  )
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: colors.bgPrimary, overflow: 'hidden', userSelect: 'none' },
})
