import type { NativeIntent } from 'expo-router'

/** Any web page could send a link. The app takes none from outside: notices open their chat by themselves. */
export const redirectSystemPath: NativeIntent['redirectSystemPath'] = ({ initial }) => (initial ? '/' : null)
