import { memo, type Ref, useEffect, useImperativeHandle, useMemo, useRef, useState } from 'react'
import { ScrollView, StyleSheet, View } from 'react-native'
import { useStore } from 'zustand'
import { useShallow } from 'zustand/react/shallow'
import type { TextEdit } from '@/chat/emoji/emojiTextRules'
import { langDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import {
  insertMention,
  type MentionCandidate,
  mentionCandidates,
  mentionQuery,
  mentionToken,
} from '@/messaging/messages/mentionRules'
import { softKeyboard } from '@/platform/keyboard/softKeyboard'
import { Icon } from '@/ui/Icon'
import { IconButton } from '@/ui/IconButton'
import { barIn, barOut } from '@/ui/motion/chatAnim'
import { Moving } from '@/ui/motion/Moving'
import { OneLine } from '@/ui/text/OneLine'
import { textAt } from '@/ui/text/textAt'
import { colors, fonts, shadows, textStyles } from '@/ui/theme'
import { useLatest } from '@/ui/useLatest'
import type { ComposerDraft } from './composerDraft'
import { mentionPlace } from './ComposerFrame'
import { MENTION_ROW_HEIGHT, MentionRow } from './MentionRow'
import type { MentionSource } from './useMentionMembers'

const ROWS_SHOWN = 4
const NOBODY: MentionCandidate[] = []

export interface MentionListHandle {
  /** Chooses with the keys of a computer; false when the key is not for the list. */
  takeKey: (key: string) => boolean
}

interface MentionListProps {
  ref: Ref<MentionListHandle>
  draft: ComposerDraft
  source: MentionSource
  onPick: (edit: TextEdit) => void
}

const keyOf = (item: MentionCandidate): string => {
  if (item.kind === 'user') return `u${item.m.id}`
  return item.kind === 'role' ? `r${item.r.id}` : item.word
}

/** Whom an "@" before the caret may mean, over the messages. */
export const MentionList = memo(function MentionList({ ref, draft, source, onPick }: MentionListProps) {
  const query = useStore(
    draft.store,
    useShallow(({ text, selection }) => mentionQuery(text, selection?.end)),
  )
  const start = query?.start ?? null
  const [closedAt, setClosedAt] = useState<number | null>(null)
  if (closedAt !== null && closedAt !== start) setClosedAt(null)

  const { load } = source
  useEffect(() => {
    if (start !== null) load()
  }, [start, load])

  const items = useMemo(
    () => (query && query.start !== closedAt ? mentionCandidates({ ...source, query: query.query }) : NOBODY),
    [query, closedAt, source],
  )
  const pick = useLatest((item: MentionCandidate) => {
    const { text, selection } = draft.store.getState()
    const found = mentionQuery(text, selection?.end)
    if (!found) return
    const { text: mentioned, caret } = insertMention(text, found, mentionToken(item))
    onPick({ text: mentioned, cursor: caret })
  })
  const close = () => setClosedAt(start)

  const scroller = useRef<ScrollView>(null)
  const [marked, setMarked] = useState({ items, index: 0 })
  const markedIndex = marked.items === items ? marked.index : 0
  const mark = (index: number) => {
    setMarked({ items, index })
    scroller.current?.scrollTo({ y: (index - ROWS_SHOWN + 1) * MENTION_ROW_HEIGHT, animated: false })
  }
  useImperativeHandle(ref, () => ({
    takeKey(key) {
      const item = items[markedIndex]
      if (!item) return false
      if (key === 'ArrowDown') mark((markedIndex + 1) % items.length)
      else if (key === 'ArrowUp') mark((markedIndex + items.length - 1) % items.length)
      else if (key === 'Enter' || key === 'Tab') pick(item)
      else if (key === 'Escape') close()
      else return false
      return true
    },
  }))

  if (items.length === 0) return null
  return (
    <Moving testID="mention-list" entering={barIn} exiting={barOut} style={styles.box}>
      <View style={styles.head}>
        <Icon name="at" size={14} color={colors.textMuted} />
        <OneLine style={[styles.title, textAt('left', langDir())]}>{t('chat.mentionTitle')}</OneLine>
        <IconButton
          icon="close"
          label={t('chat.mentionClose')}
          size={15}
          color={colors.textMuted}
          onPress={close}
        />
      </View>
      <ScrollView ref={scroller} nestedScrollEnabled keyboardShouldPersistTaps="always" style={styles.rows}>
        {items.map((item, index) => (
          <MentionRow
            key={keyOf(item)}
            item={item}
            marked={index === markedIndex && !softKeyboard.isUsed()}
            onPick={pick}
          />
        ))}
      </ScrollView>
    </Moving>
  )
})

const styles = StyleSheet.create({
  box: {
    ...mentionPlace,
    maxWidth: 440,
    overflow: 'hidden',
    borderRadius: 16,
    borderWidth: 1,
    borderColor: colors.border,
    backgroundColor: colors.bgSecondary,
    boxShadow: shadows.menu,
  },
  head: { flexDirection: 'row', alignItems: 'center', gap: 6, height: 32, paddingHorizontal: 12 },
  title: { ...textStyles.hint, fontFamily: fonts.medium, flex: 1, color: colors.textMuted },
  rows: { maxHeight: ROWS_SHOWN * MENTION_ROW_HEIGHT },
})
