import * as SplashScreen from 'expo-splash-screen'

/** The picture that the system shows before the first screen is drawn. */
export const nativeSplash = {
  /** Must be called while modules load: afterwards the system has already hidden it. */
  keep(): void {
    SplashScreen.preventAutoHideAsync().catch(() => undefined)
  },
  setFade(ms: number): void {
    SplashScreen.setOptions({ fade: true, duration: ms })
  },
  hide(): void {
    SplashScreen.hide()
  },
}
