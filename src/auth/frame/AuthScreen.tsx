import { memo, type ReactNode, useState } from 'react'
import { ScrollView, StyleSheet, View } from 'react-native'
import Animated, { type DerivedValue, useAnimatedStyle } from 'react-native-reanimated'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { authColors, authGradients } from '@/auth/authColors'
import { bottomRoom, topRoom } from '@/auth/authScreenRules'
import { AuthMascot } from '@/auth/mascot/AuthMascot'
import { AuthLayoutTickContext, AuthMascotContext, MascotController } from '@/auth/mascot/mascotController'
import { AuthFocusContext, useAuthKeyboard } from '@/auth/useAuthKeyboard'
import { dirStyle, langDir } from '@/i18n/direction'
import { useKeepFocus } from '@/platform/keyboard/keepFocus'
import { useKeyboardMotion } from '@/platform/keyboard/keyboardMotion'
import { FormView } from '@/platform/views/FormView'
import { gradientFill } from '@/platform/views/gradient'
import { GradientText } from '@/platform/views/GradientText'
import { KeepsTouch } from '@/ui/layers/LayerTouches'
import { swapIn } from '@/ui/motion/chatAnim'
import { useHeightGlide } from '@/ui/motion/heightGlide'
import { MotionScope, Moving } from '@/ui/motion/Moving'
import { AppText } from '@/ui/text/AppText'
import { colors, fonts, ofSize } from '@/ui/theme'
import { AuthBackdrop } from './AuthBackdrop'
import { AuthSpaceObjects } from './AuthSpaceObjects'
import { KeyboardShrink } from './KeyboardShrink'
import { LangSwitch } from './LangSwitch'
import { LogoTile } from './LogoTile'

interface HeadProps {
  /** Shown in the logo tile when there is no mascot. */
  icon?: ReactNode
  mascot?: boolean
  title: string
  sub?: string
  compact?: boolean
}

interface AuthScreenProps extends HeadProps {
  children: ReactNode
  /** Names the content: with another one the card takes its new height gently. */
  page?: string
  footer?: ReactNode
  langSwitch?: boolean
  /** It keeps its room. */
  langSwitchHidden?: boolean
}

/** The frame of the sign-in and account gate screens: a night sky, a header and one card. */
export function AuthScreen({
  children,
  page = '',
  footer,
  langSwitch = true,
  langSwitchHidden = false,
  ...head
}: AuthScreenProps) {
  const insets = useSafeAreaInsets()
  const [controller] = useState(() => new MascotController())
  const { progress, covered } = useKeyboardMotion()
  const keyboard = useAuthKeyboard(insets.top, page)
  useKeepFocus(keyboard.screen)

  const { rest, typing } = topRoom(insets.top, langSwitch)
  const bottom = bottomRoom(insets.bottom)
  const room = useAnimatedStyle(() => ({
    paddingTop: rest + (typing - rest) * progress.get(),
    paddingBottom: Math.max(bottom, covered.get() + 16),
  }))
  const { content, room: cardRoom } = useHeightGlide(page)
  const dimmed = useAnimatedStyle(() => ({ opacity: 1 - 0.65 * progress.get() }))

  return (
    <AuthMascotContext.Provider value={head.mascot ? controller : null}>
      <AuthLayoutTickContext.Provider value={keyboard.layoutTick}>
        <AuthFocusContext.Provider value={keyboard.focus}>
          <KeepsTouch holds={page} style={styles.screen}>
            <View ref={keyboard.screen} collapsable={false} style={styles.screen}>
              <AuthBackdrop />
              <Animated.View pointerEvents="none" style={[StyleSheet.absoluteFill, dimmed]}>
                <AuthSpaceObjects langSwitch={langSwitch} />
              </Animated.View>
              <ScrollView
                ref={keyboard.scroller}
                keyboardShouldPersistTaps="handled"
                scrollEventThrottle={16}
                onScroll={(event) => {
                  keyboard.offset.current = event.nativeEvent.contentOffset.y
                }}
                showsVerticalScrollIndicator={false}
                contentContainerStyle={styles.content}
              >
                <Animated.View style={[styles.column, room]}>
                  <Head {...head} progress={progress} />
                  <View
                    ref={keyboard.card}
                    collapsable={false}
                    style={[styles.rim, gradientFill(authGradients.rim)]}
                  >
                    <View style={styles.card}>
                      <Animated.View style={cardRoom}>
                        <View {...content} style={styles.form}>
                          <FormView>{children}</FormView>
                        </View>
                      </Animated.View>
                    </View>
                  </View>
                  {footer ? (
                    <KeyboardShrink
                      progress={progress}
                      to={0}
                      fade
                      pointerEvents={keyboard.keyboardShown ? 'none' : 'auto'}
                    >
                      {footer}
                    </KeyboardShrink>
                  ) : null}
                </Animated.View>
                {langSwitch && !langSwitchHidden && (
                  <LangSwitch keyboard={progress} keyboardShown={keyboard.keyboardShown} />
                )}
              </ScrollView>
            </View>
          </KeepsTouch>
        </AuthFocusContext.Provider>
      </AuthLayoutTickContext.Provider>
    </AuthMascotContext.Provider>
  )
}

/** The cat is a large drawing, and typing in the form must not draw it again. */
const Head = memo(function Head({
  icon,
  mascot,
  title,
  sub,
  compact,
  progress,
}: HeadProps & { progress: DerivedValue<number> }) {
  return (
    <View pointerEvents="none">
      <KeyboardShrink progress={progress} to={0.5} scale>
        {mascot ? <AuthMascot /> : <LogoTile>{icon}</LogoTile>}
      </KeyboardShrink>
      <MotionScope>
        <KeyboardShrink progress={progress} to={0.78} scale>
          <Moving key={title} entering={swapIn}>
            <GradientText
              gradient={authGradients.title}
              style={[styles.title, compact && styles.compact, dirStyle(langDir())]}
            >
              {title}
            </GradientText>
          </Moving>
        </KeyboardShrink>
        <KeyboardShrink progress={progress} to={0} minHeight={12} fade>
          <Moving key={sub} entering={swapIn}>
            {sub ? <AppText style={styles.sub}>{sub}</AppText> : <View style={styles.noSub} />}
          </Moving>
        </KeyboardShrink>
      </MotionScope>
    </View>
  )
})

const styles = StyleSheet.create({
  screen: { flex: 1 },
  content: { flexGrow: 1, justifyContent: 'center' },
  // On a wide window the form keeps the width of a phone.
  column: { width: '100%', maxWidth: 440, alignSelf: 'center', paddingHorizontal: 16 },
  title: {
    fontFamily: fonts.extrabold,
    ...ofSize(30),
    lineHeight: 42,
    letterSpacing: -0.5,
    textAlign: 'center',
  },
  compact: { fontSize: 23, lineHeight: 36, letterSpacing: 0 },
  sub: {
    fontFamily: fonts.regular,
    ...ofSize(14.5),
    marginTop: 4,
    marginBottom: 26,
    color: colors.textSecondary,
    textAlign: 'center',
  },
  noSub: { height: 22 },
  rim: { padding: 1.5, borderRadius: 24, boxShadow: '0 18px 50px rgba(0,0,0,0.35)' },
  card: {
    overflow: 'hidden',
    borderRadius: 22.5,
    backgroundColor: authColors.card,
  },
  form: { paddingHorizontal: 22, paddingVertical: 26 },
})
