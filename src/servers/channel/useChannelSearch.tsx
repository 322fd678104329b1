import { type ReactElement, useCallback, useEffect, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { HitsPanel } from '@/chat/screen/HitsPanel'
import { SearchBar } from '@/chat/screen/SearchBar'
import { askLater } from '@/core/askLater'
import type { SearchHit } from '@/core/protocol'
import { api } from '@/core/service/api'
import { ApiError } from '@/core/service/apiError'
import { t, type TextKey } from '@/i18n/text'
import { softKeyboard } from '@/platform/keyboard/softKeyboard'
import { hideKeyboardOnBack } from '@/ui/fields/keyboardBack'
import { colors } from '@/ui/theme'
import { useBackWhile } from '@/ui/useBackWhile'
import { useLatest } from '@/ui/useLatest'
import { hitsOf, SEARCH_MAX, searchErrorKey, searchQueryOf } from './channelSearchRules'
import { HitRow } from './HitRow'

const SEARCH_DEBOUNCE_MS = 300

interface SearchResult {
  /** What it answers. */
  q: string
  hits: SearchHit[]
  error: TextKey | null
}

interface ChannelSearchInput {
  channelId: number
  open: boolean
  onClose: () => void
  onJump: (messageId: number) => void
}

/** Each null while it has nothing to show. */
export interface ChannelSearchView {
  /** Stands over the messages. */
  bar: ReactElement | null
  /** Covers them. */
  hits: ReactElement | null
}

/** The search in a channel; a hit that is picked closes it. */
export function useChannelSearch({
  channelId,
  open,
  onClose,
  onJump,
}: ChannelSearchInput): ChannelSearchView {
  const [text, setText] = useState('')
  const [result, setResult] = useState<SearchResult | null>(null)
  if (!open && (text || result)) {
    setText('')
    setResult(null)
  }
  const query = open ? searchQueryOf(text) : ''

  useEffect(() => {
    if (!query) return
    const search = (): Promise<SearchResult> =>
      api.searchChannel(channelId, query).then(
        (reply) => ({ q: query, hits: hitsOf(reply), error: null }),
        (failure) => {
          const error = searchErrorKey(failure instanceof ApiError ? failure.status : 0)
          return { q: query, hits: [], error }
        },
      )
    return askLater(SEARCH_DEBOUNCE_MS, search, setResult)
  }, [channelId, query])

  const stepBack = useCallback(() => void (hideKeyboardOnBack() || onClose()), [onClose])
  useBackWhile(open, stepBack)

  const close = () => {
    softKeyboard.hide()
    onClose()
  }
  const pick = useLatest((messageId: number) => {
    close()
    onJump(messageId)
  })

  if (!open) return { bar: null, hits: null }
  const loading = query !== '' && result?.q !== query
  const bar = (
    <View style={styles.bar}>
      <SearchBar
        search={{ text, setText, close }}
        placeholder={t('channel.searchPh')}
        label={t('channel.searchMessages')}
        maxLength={SEARCH_MAX + 20}
        loading={loading}
      />
    </View>
  )
  const hits = query ? (
    <HitsPanel
      hits={result?.hits ?? []}
      nothing={loading ? '' : t(result?.error ?? 'channel.searchNone')}
      failed={Boolean(result?.error)}
      renderHit={(hit) => <HitRow hit={hit} q={result?.q ?? ''} onPress={pick} />}
    />
  ) : null
  return { bar, hits }
}

const styles = StyleSheet.create({
  bar: { paddingTop: 8, backgroundColor: colors.bgSecondary },
})
