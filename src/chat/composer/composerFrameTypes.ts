import type { ReactNode, Ref } from 'react'
import type { View } from 'react-native'

export interface ComposerFrameProps {
  ref: Ref<View>
  /** Whom one may mention, over the messages. False for now, nothing where nobody can be mentioned. */
  mentions: ReactNode
  children: ReactNode
}
