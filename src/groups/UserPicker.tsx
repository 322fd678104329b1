import { type ReactElement, useCallback, useEffect, useMemo, useState } from 'react'
import { ActivityIndicator, FlatList, StyleSheet, Text, View } from 'react-native'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { api } from '@/core/api'
import type { Person } from '@/core/protocol'
import { dirStyle, langDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { SearchField } from '@/ui/SearchField'
import { colors, fonts } from '@/ui/theme'
import { FriendPick } from './FriendPick'
import { filterFriends, nobodyKey } from './pickRules'
import { PickStrip } from './PickStrip'

/** For the button of whoever shows the picker. */
const FREE_ROOM = 120
const NOBODY: readonly number[] = []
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
  const { friends, loading, failed } = useFriendsOnce()
  const [typed, setTyped] = useState('')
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
        <SearchField value={typed} onChangeText={setTyped} placeholder={t('group.searchFriendsPh')} />
      </View>
      <PickStrip people={picked} onToggle={onToggle} />
      <FlatList
        data={shown}
        renderItem={renderItem}
        keyExtractor={keyOf}
        keyboardShouldPersistTaps="handled"
        keyboardDismissMode="on-drag"
        initialNumToRender={12}
        ListEmptyComponent={
          loading ? (
            <ActivityIndicator color={colors.accent} style={styles.waiting} />
          ) : (
            <Text style={[styles.nobody, dirStyle(langDir())]}>{t(nobodyKey(friends, exclude, failed))}</Text>
          )
        }
        ListFooterComponent={footer}
        contentContainerStyle={{ paddingBottom: FREE_ROOM + insets.bottom }}
        style={styles.fill}
      />
    </View>
  )
}

interface FriendChoice {
  friends: readonly Person[]
  loading: boolean
  failed: boolean
}

function useFriendsOnce(): FriendChoice {
  const [choice, setChoice] = useState<FriendChoice>({ friends: [], loading: true, failed: false })
  useEffect(() => {
    let isHere = true
    const show = (friends: readonly Person[], failed: boolean) => {
      if (isHere) setChoice({ friends, loading: false, failed })
    }
    api.friends().then(
      (rows) =>
        show(
          rows.map(({ user }) => user),
          false,
        ),
      () => show([], true),
    )
    return () => {
      isHere = false
    }
  }, [])
  return choice
}

const styles = StyleSheet.create({
  fill: { flex: 1, minHeight: 0 },
  search: { flexDirection: 'row', paddingHorizontal: 14 },
  waiting: { marginTop: 20, marginBottom: 24 },
  nobody: {
    paddingVertical: 28,
    paddingHorizontal: 28,
    color: colors.textMuted,
    fontFamily: fonts.regular,
    fontSize: 14,
    lineHeight: 24,
    textAlign: 'center',
  },
})
