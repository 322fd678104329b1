import { usePathname } from 'expo-router'
import { StatusBar } from 'expo-status-bar'
import { type ReactNode, useEffect } from 'react'
import { ActivityIndicator, StyleSheet, View } from 'react-native'
import { GestureHandlerRootView } from 'react-native-gesture-handler'
import { KeyboardProvider } from 'react-native-keyboard-controller'
import { AccountSwitchHost } from '@/accounts/AccountSwitchHost'
import { ContactReminder } from '@/auth/gates/ContactReminder'
import { IncomingCallOverlay } from '@/call-ui/IncomingCallOverlay'
import { PokeHost } from '@/call-ui/PokeHost'
import { startUpdateChecks } from '@/core/device/updateChecks'
import { gateOf } from '@/core/session/accountGate'
import { coverPointNow, coverScreenShown } from '@/core/session/switchCover'
import { useLang } from '@/i18n/language'
import { PlayerSheet } from '@/media/PlayerSheet'
import { useChat } from '@/messaging/chats/chatStore'
import { setPageLanguage } from '@/platform/screen/pageLanguage'
import { screenLayout, ScreenStack, stackOptions, transitionOptions } from '@/platform/screen/screenStack'
import { VoiceHost } from '@/platform/voice/VoiceHost'
import { openedFromNotification, usePushNavigation } from '@/push/pushLaunch'
import { useKeyboardBack } from '@/ui/fields/keyboardBack'
import { LayerHost } from '@/ui/layers/layerHost'
import { KeepsTouch } from '@/ui/layers/LayerTouches'
import { OverlayHost } from '@/ui/layers/OverlayHost'
import { useReduceMotion } from '@/ui/motion/motion'
import { BootSplash } from '@/ui/opening/BootSplash'
import { oneTapADrawing } from '@/ui/quickTaps'
import { colors } from '@/ui/theme'
import { ToastHost } from '@/ui/toast/ToastView'
import { useWayTo } from '@/ui/useWayTo'
import { PageSweeper } from '@/web-pages/PageSweeper'
import { ScreenBoundary } from './ScreenBoundary'
import { entryScreens, gatedScreens, openScreens } from './screens'
import { useAppFonts } from './useAppFonts'

const place = screenLayout(colors.bgPrimary)
const layout: typeof place = (screen) =>
  place({ ...screen, children: <ScreenBoundary>{screen.children}</ScreenBoundary> })

const transitionEnd = {
  transitionEnd: (event: { data: { closing: boolean } }) => {
    if (!event.data.closing) coverScreenShown(coverPointNow())
  },
}

/** The screens of the one group whose guard holds; those of the others cannot be opened. */
function Screens({ open, gated }: { open: boolean; gated: boolean }) {
  const reduceMotion = useReduceMotion()
  const groups = [
    { guard: open, screens: openScreens },
    { guard: gated, screens: gatedScreens },
    { guard: !open && !gated, screens: entryScreens },
  ]
  return (
    <ScreenStack
      screenLayout={layout}
      screenOptions={stackOptions(colors.bgPrimary)}
      screenListeners={transitionEnd}
    >
      {groups.map(({ guard, screens }, place) => (
        <ScreenStack.Protected key={place} guard={guard}>
          {screens.map(([name, transition = 'ios_from_right']) => (
            <ScreenStack.Screen
              key={name}
              name={name}
              options={transitionOptions(transition, reduceMotion)}
            />
          ))}
        </ScreenStack.Protected>
      ))}
    </ScreenStack>
  )
}

/** Holds whatever its content stacks up, so that no layer reaches above the next one. */
function RootLayer({ children }: { children: ReactNode }) {
  return (
    <View style={styles.layer} pointerEvents="box-none">
      {children}
    </View>
  )
}

/** The way back on one screen lies where the next has other buttons. */
const ScreenLayer = ({ children }: { children: ReactNode }) => (
  <KeepsTouch holds={usePathname()} style={styles.layer}>
    {children}
  </KeepsTouch>
)

export function RootLayout() {
  const status = useChat((state) => state.status)
  const gate = useChat((state) => gateOf(state.user))
  const fontsLoaded = useAppFonts()
  const lang = useLang()
  const open = status === 'signedIn' && gate === null
  const waiting = status === 'booting' || !fontsLoaded

  usePushNavigation(open && fontsLoaded, useWayTo())
  useKeyboardBack()
  useEffect(() => setPageLanguage(lang), [lang])
  useEffect(() => {
    void useChat.getState().bootstrap()
    startUpdateChecks()
  }, [])

  return (
    <View style={styles.root} {...oneTapADrawing}>
      <StatusBar style="light" />
      {waiting ? (
        <View style={styles.waiting}>
          <ActivityIndicator size="large" color={colors.accent} />
        </View>
      ) : (
        <GestureHandlerRootView style={styles.fill}>
          <KeyboardProvider>
            <View key={lang} style={styles.fill}>
              <ScreenLayer>
                <Screens open={open} gated={status === 'signedIn' && gate !== null} />
              </ScreenLayer>
              {open && (
                <>
                  <RootLayer>
                    <PlayerSheet />
                  </RootLayer>
                  <RootLayer>
                    <IncomingCallOverlay />
                  </RootLayer>
                  <RootLayer>
                    <ContactReminder />
                  </RootLayer>
                  <RootLayer>
                    <PokeHost />
                  </RootLayer>
                </>
              )}
              <RootLayer>
                <OverlayHost />
              </RootLayer>
              <RootLayer>
                <AccountSwitchHost />
              </RootLayer>
            </View>
            <LayerHost />
            <PageSweeper />
            <ToastHost />
          </KeyboardProvider>
        </GestureHandlerRootView>
      )}
      <VoiceHost />
      <BootSplash ready={!waiting} fromNotification={openedFromNotification()} />
    </View>
  )
}

const styles = StyleSheet.create({
  root: { flex: 1, backgroundColor: colors.bgPrimary },
  fill: { flex: 1 },
  layer: { ...StyleSheet.absoluteFill, zIndex: 0 },
  waiting: { flex: 1, alignItems: 'center', justifyContent: 'center' },
})
