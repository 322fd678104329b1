import { create } from 'zustand'
import type { GifItem } from '@/core/protocol'
import { files } from '@/platform/storage/files'
import { onOtherWrite } from '@/platform/storage/otherWrites'
import { parseRecentGifs, withRecentGif } from './gifListRules'

const FILE = 'tavik-gif-recent.json'

const stored = () => ({ list: parseRecentGifs(files.read(FILE)) })

/** GIFs and stickers that the user sent lately, newest first. */
export const useRecentGifs = create<{ list: GifItem[] }>(stored)
onOtherWrite(FILE, () => useRecentGifs.setState(stored()))

export function rememberGif(item: GifItem): void {
  const list = withRecentGif(useRecentGifs.getState().list, item)
  useRecentGifs.setState({ list })
  files.write(FILE, JSON.stringify(list))
}
