import { StyleSheet, View } from 'react-native'
import type { ComposerFrameProps } from './composerFrameTypes'

/** No list of mentions is higher. */
const REACH = 220

/** Reaches up over the messages: a phone scrolls nothing that stands outside of its parents. */
export function ComposerFrame({ ref, mentions, children }: ComposerFrameProps) {
  const reaches = mentions != null
  return (
    <View ref={ref} testID="composer" style={reaches && styles.reaching}>
      {reaches && <View style={styles.mentions}>{mentions}</View>}
      {children}
    </View>
  )
}

export const mentionPlace = { marginHorizontal: 10 } as const

const styles = StyleSheet.create({
  reaching: { marginTop: -REACH, pointerEvents: 'box-none' },
  mentions: { height: REACH, justifyContent: 'flex-end', pointerEvents: 'box-none' },
})
