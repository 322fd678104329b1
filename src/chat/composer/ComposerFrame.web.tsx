import { View } from 'react-native'
import type { ComposerFrameProps } from './composerFrameTypes'

export const ComposerFrame = ({ ref, mentions, children }: ComposerFrameProps) => (
  <View ref={ref} testID="composer">
    {mentions}
    {children}
  </View>
)

export const mentionPlace = { position: 'absolute', left: 10, right: 10, bottom: '100%' } as const
