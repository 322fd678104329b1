import { useCallback } from 'react'
import { type CellRendererProps, FlatList, StyleSheet } from 'react-native'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { localDigits, t } from '@/i18n/text'
import { hideOnDrag } from '@/platform/keyboard/hideOnDrag'
import { LoadFailed } from '@/ui/LoadFailed'
import { swapIn } from '@/ui/motion/chatAnim'
import { exiting, rowLayout } from '@/ui/motion/layoutMotion'
import { duration, easing } from '@/ui/motion/motion'
import { MotionScope, Moving } from '@/ui/motion/Moving'
import { EmptyText } from '@/ui/text/EmptyText'
import { SectionTitle } from '@/ui/text/SectionTitle'
import { useTopOfFound } from '@/ui/useTopOfFound'
import type { FriendItem } from './friendListRules'
import { type FriendActs, FriendRow } from './FriendRow'

const rowOut = exiting({
  opacity: { from: 1, to: 0, run: { duration: duration.short, easing: easing.accel } },
})

const keyOf = ({ key }: FriendItem) => key

/** An answered request fades, and the rows below it close the gap. */
function Cell({ children, style, onLayout }: CellRendererProps<FriendItem>) {
  return (
    <Moving layout={rowLayout} exiting={rowOut} onLayout={onLayout} style={style}>
      {children}
    </Moving>
  )
}

interface FriendListProps extends FriendActs {
  /** Another list comes as a whole. */
  listKey: string
  /** What is searched for. */
  typed: string
  items: FriendItem[]
  onRetry: () => void
}

export function FriendList({
  listKey,
  typed,
  items,
  onRetry,
  openChat,
  openProfile,
  respond,
}: FriendListProps) {
  const insets = useSafeAreaInsets()
  const list = useTopOfFound<FlatList<FriendItem>>(typed)
  const renderItem = useCallback(
    ({ item }: { item: FriendItem }) => {
      if (item.kind === 'heading')
        return <SectionTitle text={`${t(item.title)} — ${localDigits(item.count)}`} />
      if (item.kind === 'empty' && item.text === 'friends.loadFailed')
        return <LoadFailed text={t(item.text)} onRetry={onRetry} />
      if (item.kind === 'empty') {
        return (
          <Moving entering={swapIn}>
            <EmptyText>{t(item.text)}</EmptyText>
          </Moving>
        )
      }
      return <FriendRow item={item} openChat={openChat} openProfile={openProfile} respond={respond} />
    },
    [onRetry, openChat, openProfile, respond],
  )
  return (
    <Moving key={listKey} entering={swapIn} layout={rowLayout} style={styles.fill}>
      <MotionScope>
        <FlatList
          ref={list}
          data={items}
          renderItem={renderItem}
          keyExtractor={keyOf}
          CellRendererComponent={Cell}
          keyboardShouldPersistTaps="handled"
          {...hideOnDrag}
          contentContainerStyle={{ paddingBottom: insets.bottom + 16 }}
        />
      </MotionScope>
    </Moving>
  )
}

const styles = StyleSheet.create({
  fill: { flex: 1, minHeight: 0 },
})
