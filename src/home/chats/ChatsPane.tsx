import { useFocusEffect, useIsFocused } from 'expo-router'
import { memo, type RefObject, useCallback, useMemo, useRef, useState } from 'react'
import {
  FlatList,
  type GestureResponderEvent,
  StyleSheet,
  type TextInput,
  useWindowDimensions,
} from 'react-native'
import { ChatMenu } from '@/chat/chat-menu/ChatMenu'
import { useNameMaps } from '@/core/displayNames'
import type { Person } from '@/core/protocol'
import { ListMovesScope, MoveCell, useListMoves } from '@/home/ListMoves'
import { useHomeChat } from '@/home/useHomeChat'
import type { ChatFolder } from '@/i18n/listTexts'
import { useChat } from '@/messaging/chats/chatStore'
import type { Conversation } from '@/messaging/messages/records'
import { hideOnDrag } from '@/platform/keyboard/hideOnDrag'
import { backKey } from '@/platform/screen/backKey'
import { hideKeyboardOnBack } from '@/ui/fields/keyboardBack'
import { useReduceMotion } from '@/ui/motion/motion'
import { useHeld } from '@/ui/motion/usePresence'
import { anchorFromEvent } from '@/ui/popover/anchor'
import type { PopoverAnchor } from '@/ui/popover/popoverPlacement'
import { useLatest } from '@/ui/useLatest'
import { useRefreshControl } from '@/ui/useRefreshControl'
import { cleanQuery, shownChats } from './chatListRules'
import { ChatsEmpty } from './ChatsEmpty'
import { ChatShortcuts } from './ChatShortcuts'
import { ChatsTopRow } from './ChatsTopRow'
import { ROW_HEIGHT } from './ConversationRow'
import { FolderTabs } from './FolderTabs'
import { FoundUsers } from './FoundUsers'
import { TypingRow } from './TypingRow'
import { useHomeDoors } from './useHomeDoors'
import { useUserSearch } from './useUserSearch'

const keyOf = ({ id }: Conversation) => String(id)

/**
 * Browsers tell no row that it has moved. From old places the list finds no end of what is to be drawn, and
 * draws every chat that there is. With large letters, which only phones have, rows are higher and measured.
 */
const placeOf = (_: unknown, index: number) => ({ index, length: ROW_HEIGHT, offset: ROW_HEIGHT * index })

/** Its messages are on their way while the finger still lifts. */
const loadAhead = ({ id }: Conversation) => useChat.getState().loadAhead(id)

/** The user's chats, with the search that also finds people. */
export function ChatsPane({ active }: { active: boolean }) {
  const conversations = useHomeChat((state) => state.conversations)
  const isFocused = useIsFocused()
  // Under another screen nobody sees it, and that one needs the time.
  const shown = useHeld(conversations, isFocused)
  const [visit, setVisit] = useState({ isFocused, count: 0 })
  if (visit.isFocused !== isFocused) setVisit({ isFocused, count: visit.count + Number(isFocused) })
  return <Chats active={active} visit={visit.count} conversations={shown} />
}

interface ChatsProps {
  active: boolean
  /** What changed between two visits simply stands there. */
  visit: number
  conversations: Conversation[]
}

const Chats = memo(function Chats({ active, visit, conversations }: ChatsProps) {
  const [folder, setFolder] = useState<ChatFolder>('all')
  const [typed, setTyped] = useState('')
  const [menu, setMenu] = useState<{ conv: Conversation; anchor: PopoverAnchor } | null>(null)
  const field = useRef<TextInput>(null)
  const { openChat, startChat, openScreen } = useHomeDoors()
  const { fontScale } = useWindowDimensions()

  const query = cleanQuery(typed)
  const people = useUserSearch(query)
  const { rows, moves } = useShownChats({ conversations, folder, query, active, visit })
  const refreshControl = useRefreshControl(() => useChat.getState().fetchConversations())
  useSearchBack({ field, active, searching: typed !== '', clear: () => setTyped('') })

  const openMenu = useCallback((event: GestureResponderEvent, conv: Conversation) => {
    setMenu({ conv, anchor: anchorFromEvent(event) })
  }, [])
  const start = useCallback((user: Person) => startChat(user, () => setTyped('')), [startChat])
  const newGroup = useCallback(() => openScreen('/new-group'), [openScreen])

  const menuId = menu?.conv.id
  const renderItem = useCallback(
    ({ item }: { item: Conversation }) => (
      <TypingRow
        conv={item}
        onTouch={loadAhead}
        onPress={openChat}
        onLongPress={openMenu}
        selected={item.id === menuId}
      />
    ),
    [openChat, openMenu, menuId],
  )

  return (
    <ListMovesScope moves={moves}>
      <FlatList
        data={rows}
        renderItem={renderItem}
        keyExtractor={keyOf}
        getItemLayout={fontScale > 1 ? undefined : placeOf}
        CellRendererComponent={MoveCell}
        // Rows glide from where they are clipped.
        removeClippedSubviews={false}
        initialNumToRender={12}
        windowSize={7}
        keyboardShouldPersistTaps="handled"
        {...hideOnDrag}
        refreshControl={refreshControl}
        style={styles.list}
        contentContainerStyle={styles.content}
        ListHeaderComponent={
          <>
            <ChatsTopRow field={field} typed={typed} onType={setTyped} onNewGroup={newGroup} />
            <ChatShortcuts onOpen={openScreen} />
            <FolderTabs folder={folder} onChoose={setFolder} />
          </>
        }
        ListEmptyComponent={people ? null : <ChatsEmpty folder={folder} searched={query !== ''} />}
        // They come later than the chats, and above would push these away from under a finger.
        ListFooterComponent={people && <FoundUsers {...people} onStart={start} />}
      />
      <ChatMenu conv={menu?.conv ?? null} anchor={menu?.anchor ?? null} onClose={() => setMenu(null)} />
    </ListMovesScope>
  )
})

interface Shown extends ChatsProps {
  folder: ChatFolder
  query: string
}

function useShownChats({ conversations, folder, query, active, visit }: Shown) {
  const names = useNameMaps()
  const reduceMotion = useReduceMotion()
  const rows = useMemo(
    () => shownChats(conversations, { folder, query, names }),
    [conversations, folder, query, names],
  )
  const keys = useMemo(() => rows.map(keyOf), [rows])
  const moves = useListMoves(keys, {
    enabled: active && query === '' && !reduceMotion,
    group: `${visit}|${folder}|${query}`,
  })
  return { rows, moves }
}

interface SearchBack {
  field: RefObject<TextInput | null>
  active: boolean
  searching: boolean
  clear: () => void
}

/** The back key leaves the search before it leaves the app. */
function useSearchBack({ field, active, searching, clear }: SearchBack): void {
  const leave = useLatest(() => {
    if (hideKeyboardOnBack()) return true
    clear()
    field.current?.blur()
    return true
  })
  useFocusEffect(
    useCallback(() => (active && searching ? backKey.listen(leave) : undefined), [active, searching, leave]),
  )
}

const styles = StyleSheet.create({
  // A browser would follow the chat that was left to its new place at the top.
  list: { overflowAnchor: 'none' } as object,
  content: { flexGrow: 1, paddingBottom: 12 },
})
