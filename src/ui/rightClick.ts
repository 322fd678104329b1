import type { GestureResponderEvent } from 'react-native'

/** A mouse opens with its right button what a finger holds for. Phones leave it alone. */
export const onRightClick = (open: (event: GestureResponderEvent) => void) => ({
  onContextMenu: (event: GestureResponderEvent) => {
    event.preventDefault()
    open(event)
  },
})
