import { create } from 'zustand'
import { files } from '@/platform/storage/files'
import { parseRecent, withRecent } from './emojiPanelRules'

const FILE = 'tavik-emoji-recent.json'

/** Emoji that the user picked lately, newest first. */
export const useRecentEmoji = create<{ list: string[] }>(() => ({ list: parseRecent(files.read(FILE)) }))

export function rememberEmoji(emoji: string): void {
  const list = withRecent(useRecentEmoji.getState().list, emoji)
  useRecentEmoji.setState({ list })
  files.write(FILE, JSON.stringify(list))
}
