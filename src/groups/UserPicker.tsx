import { type ReactElement, useCallback, useMemo, useRef, useState } from 'react'
import { ActivityIndicator, FlatList, StyleSheet, type TextInput, View } from 'react-native'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import type { Person } from '@/core/protocol'
import { remembered } from '@/core/remembered'
import { api } from '@/core/service/api'
import { t } from '@/i18n/text'
import { hideOnDrag } from '@/platform/keyboard/hideOnDrag'
import { useStrayLetters } from '@/platform/keyboard/strayLetters'
import { SearchField } from '@/ui/fields/SearchField'
import { LoadFailed } from '@/ui/LoadFailed'
import { EmptyText } from '@/ui/text/EmptyText'
import { colors } from '@/ui/theme'
import { useRemembered } from '@/ui/useRemembered'
import { useTopOfFound } from '@/ui/useTopOfFound'
import { FriendPick } from './FriendPick'
import { filterFriends, nobodyKey } from './pickRules'
import { PickStrip } from './PickStrip'

/** For the button of whoever shows the picker. */
const FREE_ROOM = 120
const NOBODY: readonly number[] = []
const NO_FRIENDS: readonly Person[] = []
const keyOf = ({ id }: Person) => String(id)

interface UserPickerProps {
  /** In the order of the chips. */
  selected: readonly number[]
  /** Picks a friend, or takes them back. */
  onToggle: (user: Person) => void
  /** Who is not offered. */
  exclude?: readonly number[]
  footer?: ReactElement
}

/** Chooses among the user's friends. Who is chosen is kept by whoever shows it. */
export function UserPicker({ selected, onToggle, exclude = NOBODY, footer }: UserPickerProps) {
  const insets = useSafeAreaInsets()
  const { answer, state, load } = useRemembered(myFriends)
  const friends = answer ?? NO_FRIENDS
  const failed = state === 'failed'
  const [typed, setTyped] = useState('')
  const search = useRef<TextInput>(null)
  useStrayLetters(search)
  const list = useTopOfFound<FlatList<Person>>(typed)
  const shown = useMemo(() => filterFriends(friends, typed, exclude), [friends, typed, exclude])
  const picked = useMemo(
    () => selected.flatMap((id) => friends.find((friend) => friend.id === id) ?? []),
    [selected, friends],
  )
  const renderItem = useCallback(
    ({ item }: { item: Person }) => (
      <FriendPick user={item} on={selected.includes(item.id)} onToggle={onToggle} />
    ),
    [selected, onToggle],
  )
  return (
    <View style={styles.fill}>
      <View style={styles.search}>
        <SearchField
          field={search}
          value={typed}
          onChangeText={setTyped}
          placeholder={t('group.searchFriendsPh')}
        />
      </View>
      <PickStrip people={picked} onToggle={onToggle} />
      <FlatList
        ref={list}
        data={shown}
        renderItem={renderItem}
        keyExtractor={keyOf}
        keyboardShouldPersistTaps="handled"
        {...hideOnDrag}
        initialNumToRender={12}
        ListEmptyComponent={
          <Nobody
            loading={state === 'loading'}
            failed={failed}
            text={t(nobodyKey(friends, exclude, failed))}
            onRetry={() => void load()}
          />
        }
        ListFooterComponent={footer}
        contentContainerStyle={{ paddingBottom: FREE_ROOM + insets.bottom }}
        style={styles.fill}
      />
    </View>
  )
}

interface NobodyProps {
  loading: boolean
  failed: boolean
  text: string
  onRetry: () => void
}

/** In place of the rows when there are none. */
function Nobody({ loading, failed, text, onRetry }: NobodyProps) {
  if (loading) return <ActivityIndicator color={colors.accent} style={styles.waiting} />
  if (failed) return <LoadFailed text={text} onRetry={onRetry} />
  return <EmptyText>{text}</EmptyText>
}

const myFriends = remembered(async () => (await api.friends()).map(({ user }) => user))

const styles = StyleSheet.create({
  fill: { flex: 1, minHeight: 0 },
  search: { flexDirection: 'row', paddingHorizontal: 14 },
  waiting: { marginTop: 20, marginBottom: 24 },
})
