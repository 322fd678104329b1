/** Words of the notices that the phone shows by itself, in the app's language. */
export interface NoticeWords {
  messages: string
  /** For a message whose text is not shown, by its kind. */
  kinds: Record<string, string>
  newMessage: string
  you: string
  calls: string
  callFrom: (name: string, isGroup: boolean, isVideo: boolean) => string
  accept: string
  decline: string
}

let read: (() => NoticeWords) | null = null

/** The texts stand above this folder; they are handed over as the program loads. */
export function setNoticeWords(words: () => NoticeWords): void {
  read = words
}

export const noticeWords = (): NoticeWords | null => read?.() ?? null
