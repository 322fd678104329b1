import { View } from 'react-native'

/** Browsers run such changes by themselves. */
export const TransitionView = View
