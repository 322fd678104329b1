import { memo } from 'react'
import { StyleSheet, Text } from 'react-native'
import { HitLines } from '@/chat/screen/HitsPanel'
import type { SearchHit } from '@/core/protocol'
import { colors, fonts } from '@/ui/theme'
import { matchSnippet } from './channelSearchRules'

interface HitRowProps {
  hit: SearchHit
  q: string
  onPress: (messageId: number) => void
}

export const HitRow = memo(function HitRow({ hit, q, onPress }: HitRowProps) {
  const { before, match, after } = matchSnippet(hit.content, q)
  return (
    <HitLines hit={hit} onPress={() => onPress(hit.id)}>
      {before}
      <Text style={styles.match}>{match}</Text>
      {after}
    </HitLines>
  )
})

const styles = StyleSheet.create({
  match: { fontFamily: fonts.bold, backgroundColor: colors.accentSoft },
})
