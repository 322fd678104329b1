import { Keyboard } from 'react-native'
import type { SoftKeyboard } from './types'

export const softKeyboard: SoftKeyboard = {
  isShown: () => Keyboard.isVisible(),
  height: () => Keyboard.metrics()?.height ?? 0,
  hide: () => Keyboard.dismiss(),
  listen(listener) {
    const shown = Keyboard.addListener('keyboardDidShow', (event) => listener(event.endCoordinates.height))
    const hidden = Keyboard.addListener('keyboardDidHide', () => listener(0))
    return () => {
      shown.remove()
      hidden.remove()
    }
  },
}
