import { StyleSheet, View } from 'react-native'
import type { MessageBubbleProps } from '@/chat/bubbleTypes'
import { asToldHere } from '@/chat/texts/serviceNoticeText'
import { BubbleContent, type BubbleContentProps } from './BubbleContent'
import { bubbleShape } from './bubbleShape'

/** What stands in a bubble, for the row and for its copy. */
export function contentOf(props: MessageBubbleProps): BubbleContentProps {
  const { message, isOwn = false, isGroup = false, replied, contentIsCaption, service, album, myId } = props
  const withAvatar = isGroup && !isOwn
  const m = service ? asToldHere(message) : message
  return { m, isOwn, replied, contentIsCaption, album, myId, withAvatar }
}

/** The copy of a bubble that the actions menu lifts over the dimmed screen. */
export function BubbleClone(props: BubbleContentProps) {
  return (
    <View style={[styles.clone, props.isOwn && styles.ownClone]}>
      <View style={[props.isOwn ? bubbleShape.own : bubbleShape.other, props.m.isDeleted && bubbleShape.dim]}>
        <BubbleContent {...props} clone />
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  clone: { flex: 1, alignItems: 'flex-start' },
  ownClone: { alignItems: 'flex-end' },
})
