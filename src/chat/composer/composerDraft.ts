import { createStore, type StoreApi } from 'zustand'
import type { TextEdit, TextSelection } from '@/chat/emoji/emojiTextRules'

/** Between two signals that the user types. */
const TYPING_EVERY_MS = 3000

interface DraftState {
  text: string
  /** null until the field has told it: the caret stands at the end. */
  selection: TextSelection | null
}

interface DraftListener {
  onText: (text: string) => void
  onTyping: (on: boolean) => void
}

export interface ComposerDraft {
  store: StoreApi<DraftState>
  /** The user typed, or picked something into the text. */
  write: (text: string, selection: TextSelection | null) => void
  put: (edit: TextEdit) => void
  select: (selection: TextSelection) => void
  replace: (text: string) => void
  clear: () => void
  /** Brings another text in; the draft waits until the edit has ended. */
  edit: (text: string) => void
  /** `saved`: the waiting draft is news for whoever follows the text. */
  endEdit: (saved?: boolean) => void
}

/** Persian keyboards leave half-spaces behind, which nobody sees; they make no message. */
export const isBlank = (text: string): boolean => !/[^\s\p{Cf}]/u.test(text)

const atEnd = (text: string): DraftState => ({ text, selection: { start: text.length, end: text.length } })

/**
 * The text being written. It lives outside the drawing, so that what follows each other within a frame
 * builds on each other, and a keystroke draws only what shows the text.
 */
export function createDraft({ onText, onTyping }: DraftListener, clock = Date.now): ComposerDraft {
  const store = createStore<DraftState>(() => ({ text: '', selection: null }))
  let toldTypingAt = 0
  let waiting: string | null = null

  function tellTyping(text: string): void {
    if (!text) {
      toldTypingAt = 0
      onTyping(false)
    } else if (clock() - toldTypingAt > TYPING_EVERY_MS) {
      toldTypingAt = clock()
      onTyping(true)
    }
  }

  function write(text: string, selection: TextSelection | null): void {
    store.setState({ text, selection })
    onText(text)
    if (waiting === null) tellTyping(text)
  }

  function replace(text: string): void {
    store.setState(atEnd(text))
    onText(text)
  }

  return {
    store,
    write,
    put: ({ text, cursor }) => write(text, { start: cursor, end: cursor }),
    select: (selection) => store.setState({ selection }),
    replace,
    clear() {
      toldTypingAt = 0
      replace('')
    },
    edit(text) {
      waiting ??= store.getState().text
      store.setState(atEnd(text))
    },
    endEdit(saved = false) {
      if (waiting === null) return
      const draft = waiting
      waiting = null
      toldTypingAt = 0
      if (saved) replace(draft)
      else store.setState(atEnd(draft))
    },
  }
}
