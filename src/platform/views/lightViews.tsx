import { View } from 'react-native'

/** For rows of long lists: a light view answers no touches, and a light text holds no other texts. */
export { Text as LightText, View as LightView } from 'react-native'

/** Keeps room free in a line of text. */
export const LineRoom = ({ width }: { width: number }) => <View style={{ width, height: 1 }} />
