import type { TextProps } from 'react-native'

/** For words that open an address. */
export const linkProps = (_url: string, open: () => void): TextProps => ({ onPress: open })
