import { Modal, StyleSheet } from 'react-native'
import { GestureHandlerRootView } from 'react-native-gesture-handler'
import { LayerTouches } from './LayerTouches'
import type { LayerProps } from './layerTypes'

/** The phone's own windows need no host. */
export function LayerHost() {
  return null
}

/** A window above everything that the app draws; the one opened last lies on top. */
export function Layer({ active = true, onBack, underNavigationBar = true, children }: LayerProps) {
  return (
    <Modal
      visible
      transparent
      animationType="none"
      statusBarTranslucent
      navigationBarTranslucent={underNavigationBar}
      onRequestClose={onBack}
    >
      <GestureHandlerRootView style={StyleSheet.absoluteFill}>
        <LayerTouches leaving={!active}>{children}</LayerTouches>
      </GestureHandlerRootView>
    </Modal>
  )
}
