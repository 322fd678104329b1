import { create } from 'zustand'
import { followSession } from '@/core/session/followSession'
import { useChat } from '@/messaging/chats/chatStore'
import { files } from '@/platform/storage/files'
import { onOtherWrite } from '@/platform/storage/otherWrites'
import { parseFavorites, toggleFavorite } from './favoriteRules'

interface Favorites {
  /** Whose they are; null before any were read. */
  uid: number | null
  ids: number[]
}

const useFavorites = create<Favorites>(() => ({ uid: null, ids: [] }))

const NONE: number[] = []
const fileOf = (uid: number) => `tavik-server-favorites-${uid}.json`

const readFor = (uid: number): Favorites => ({ uid, ids: parseFavorites(files.read(fileOf(uid))) })

/** Reads the user's own file when the list held is another's. */
function favoritesOf(uid: number): Favorites {
  const held = useFavorites.getState()
  return held.uid === uid ? held : readFor(uid)
}

function toggle(serverId: number): void {
  const uid = useChat.getState().user?.id
  if (!uid) return
  // Another window may have written it since.
  const ids = toggleFavorite(readFor(uid).ids, serverId)
  useFavorites.setState({ uid, ids })
  files.write(fileOf(uid), JSON.stringify(ids))
}

let stopListening = () => {}

followSession({
  begin() {
    const uid = useChat.getState().user?.id
    if (!uid) return
    useFavorites.setState(favoritesOf(uid))
    stopListening()
    stopListening = onOtherWrite(fileOf(uid), () => useFavorites.setState(readFor(uid)))
  },
})

/** The servers that the signed-in user starred on this device. */
export function useServerFavorites(): [number[], (serverId: number) => void] {
  const uid = useChat((state) => state.user?.id ?? null)
  const ids = useFavorites((state) => (uid !== null && state.uid === uid ? state.ids : NONE))
  return [ids, toggle]
}
