import { create } from 'zustand'
import { files } from '@/platform/storage/files'
import { onOtherWrite } from '@/platform/storage/otherWrites'
import { parseRecent, withRecent } from './emojiPanelRules'

const FILE = 'tavik-emoji-recent.json'

const stored = () => ({ list: parseRecent(files.read(FILE)) })

/** Emoji that the user picked lately, newest first. */
export const useRecentEmoji = create<{ list: string[] }>(stored)
onOtherWrite(FILE, () => useRecentEmoji.setState(stored()))

export function rememberEmoji(emoji: string): void {
  const list = withRecent(useRecentEmoji.getState().list, emoji)
  useRecentEmoji.setState({ list })
  files.write(FILE, JSON.stringify(list))
}
