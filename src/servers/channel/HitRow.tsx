import { memo } from 'react'
import { StyleSheet, Text } from 'react-native'
import { HitLines } from '@/chat/screen/HitsPanel'
import { useName } from '@/core/displayNames'
import type { SearchHit } from '@/core/protocol'
import { formatRelative } from '@/i18n/format'
import { colors, fonts } from '@/ui/theme'
import { matchSnippet } from './channelSearchRules'

interface HitRowProps {
  hit: SearchHit
  q: string
  onPress: (messageId: number) => void
}

export const HitRow = memo(function HitRow({ hit, q, onPress }: HitRowProps) {
  const { id, senderId, senderName, createdAt, content } = hit
  const name = useName(senderId, senderName)
  const { before, match, after } = matchSnippet(content, q)
  return (
    <HitLines name={name} time={formatRelative(createdAt)} content={content} onPress={() => onPress(id)}>
      {before}
      <Text style={styles.match}>{match}</Text>
      {after}
    </HitLines>
  )
})

const styles = StyleSheet.create({
  match: { fontFamily: fonts.bold, backgroundColor: colors.accentSoft },
})
