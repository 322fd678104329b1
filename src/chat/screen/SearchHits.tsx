import { memo } from 'react'
import { useName } from '@/core/displayNames'
import type { SearchHit } from '@/core/protocol'
import { withoutPiles } from '@/core/textCut'
import { withNumbersInOrder } from '@/i18n/direction'
import { formatRelative } from '@/i18n/format'
import { t } from '@/i18n/text'
import { HitLines, HitsPanel } from './HitsPanel'

interface SearchHitsProps {
  hits: SearchHit[]
  onPick: (hit: SearchHit) => void
}

export function SearchHits({ hits, onPick }: SearchHitsProps) {
  return (
    <HitsPanel
      hits={hits}
      nothing={t('chat.noResults')}
      renderHit={(hit) => <HitRow hit={hit} onPick={onPick} />}
    />
  )
}

const HitRow = memo(function HitRow({ hit, onPick }: { hit: SearchHit; onPick: SearchHitsProps['onPick'] }) {
  const { senderId, senderName, createdAt, content } = hit
  const name = useName(senderId, senderName)
  return (
    <HitLines name={name} time={formatRelative(createdAt)} content={content} onPress={() => onPick(hit)}>
      {withNumbersInOrder(withoutPiles(content))}
    </HitLines>
  )
})
