/** Lets someone follow a composer's text and replace it. */
export interface TextHook {
  /** Hears every new text but the ones that an edit brings. */
  onText: (text: string) => void
  /** Given the setter while the composer is there, null when it goes. */
  bind: (setText: ((text: string) => void) | null) => void
  /** Hears the keys of a computer first; true for one that it has used. */
  onKey?: (key: string) => boolean
}
