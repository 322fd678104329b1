import { Keyboard } from 'react-native'
import { KeyboardController } from 'react-native-keyboard-controller'
import type { SoftKeyboard } from '@/platform/types'

export const softKeyboard: SoftKeyboard = {
  isUsed: () => true,
  isShown: () => Keyboard.isVisible(),
  height: () => Keyboard.metrics()?.height ?? 0,
  hide: () => Keyboard.dismiss(),
  hideKeepingFocus: () => void KeyboardController.dismiss({ keepFocus: true }).catch(Keyboard.dismiss),
  listen(listener) {
    const shown = Keyboard.addListener('keyboardDidShow', (event) => listener(event.endCoordinates.height))
    const hidden = Keyboard.addListener('keyboardDidHide', () => listener(0))
    return () => {
      shown.remove()
      hidden.remove()
    }
  },
}
