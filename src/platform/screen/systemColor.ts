import { setBackgroundColorAsync } from 'expo-system-ui'

/** Colours what lies behind the app, seen while a window opens or turns. */
export function setRootColor(color: string): void {
  setBackgroundColorAsync(color).catch(() => {})
}
