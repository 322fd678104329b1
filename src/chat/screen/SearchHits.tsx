import { memo } from 'react'
import type { SearchHit } from '@/core/protocol'
import { withoutPiles } from '@/core/textCut'
import { withCodesInOrder } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { HitLines, HitsPanel } from './HitsPanel'

interface SearchHitsProps {
  hits: SearchHit[]
  failed: boolean
  onPick: (hit: SearchHit) => void
}

export function SearchHits({ hits, failed, onPick }: SearchHitsProps) {
  return (
    <HitsPanel
      hits={hits}
      nothing={t(failed ? 'channel.searchFailed' : 'chat.noResults')}
      failed={failed}
      renderHit={(hit) => <HitRow hit={hit} onPick={onPick} />}
    />
  )
}

const HitRow = memo(function HitRow({ hit, onPick }: { hit: SearchHit; onPick: SearchHitsProps['onPick'] }) {
  return (
    <HitLines hit={hit} onPress={() => onPick(hit)}>
      {withCodesInOrder(withoutPiles(hit.content))}
    </HitLines>
  )
})
