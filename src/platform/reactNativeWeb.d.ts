declare module 'react-native-web' {
  import type { ReactElement } from 'react'

  /** Makes an element of the page from the props and styles of a view. */
  export function unstable_createElement(tag: string, props: object): ReactElement
}
