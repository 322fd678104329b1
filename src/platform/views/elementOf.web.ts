import type { View } from 'react-native'

/** In a browser a view is an element of the page; React Native's types don't know it. */
export const elementOf = (view: View | null) => view as unknown as HTMLElement | null
