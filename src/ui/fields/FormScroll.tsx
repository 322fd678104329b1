import type { ScrollViewProps } from 'react-native'
import { KeyboardAwareScrollView } from 'react-native-keyboard-controller'

const GAP = 24

/** Scrolls a form, and keeps the field that is written in above the keyboard. */
export const FormScroll = (props: ScrollViewProps) => (
  <KeyboardAwareScrollView bottomOffset={GAP} keyboardShouldPersistTaps="handled" {...props} />
)
