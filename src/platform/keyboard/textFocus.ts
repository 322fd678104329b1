import { TextInput } from 'react-native'

/** Whether the user is in a text field. */
export const textFieldFocused = (): boolean => TextInput.State.currentlyFocusedInput() !== null
