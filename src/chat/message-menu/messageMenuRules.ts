import type { Message } from '@/messaging/messages/records'

/** What the long-press menu of a message may offer. */
export interface MessageActionFlags {
  react: boolean
  reply: boolean
  copy: boolean
  forward: boolean
  edit: boolean
  select: boolean
  delete: boolean
  save: boolean
}

const NOTHING: MessageActionFlags = {
  react: false,
  reply: false,
  copy: false,
  forward: false,
  edit: false,
  select: false,
  delete: false,
  save: false,
}

/** Whether the service has the message, and a person wrote it. */
export function isSelectable(message: Pick<Message, 'id' | 'type' | 'sending' | 'failed'>): boolean {
  return message.type !== 'system' && message.id > 0 && !message.sending && !message.failed
}

const isText = (message: Pick<Message, 'type' | 'content'>) => message.type === 'text' && !!message.content

export function messageMenuActions(
  message: Message,
  { isOwn, chat, readOnly }: { isOwn: boolean; chat: boolean; readOnly: boolean },
): MessageActionFlags {
  if (!isSelectable(message)) return NOTHING
  if (message.isDeleted) return { ...NOTHING, select: true }
  const copy = isText(message)
  return {
    react: chat,
    reply: !readOnly,
    copy,
    forward: chat,
    edit: chat && isOwn && copy,
    select: true,
    delete: chat && isOwn,
    save: ['image', 'video', 'file'].includes(message.type) && !!message.fileUrl,
  }
}

interface SelectionActions {
  copy: boolean
  forward: boolean
  delete: boolean
  deletable: Message[]
  forwardable: Message[]
}

export function selectionActions(
  selected: readonly Message[],
  myId: number | null | undefined,
  { chat }: { chat: boolean },
): SelectionActions {
  const written = selected.filter((row) => !row.isDeleted && row.type !== 'system')
  const forwardable = chat ? written : []
  const deletable = forwardable.filter((row) => row.senderId === myId)
  return {
    copy: written.some(isText),
    forward: forwardable.length > 0,
    delete: deletable.length > 0,
    deletable,
    forwardable,
  }
}

export function toggleInSet<Item>(set: ReadonlySet<Item>, item: Item): Set<Item> {
  const next = new Set(set)
  if (!next.delete(item)) next.add(item)
  return next
}

/** How the question before deleting is worded, and whether the selection ends with it. */
export function deleteConfirm({
  count,
  someNotOwn,
  fromSelection,
}: {
  count: number
  someNotOwn: boolean
  fromSelection: boolean
}): { many: boolean; onlyOwnNote: boolean; clearSelection: boolean } {
  const many = fromSelection && (count > 1 || someNotOwn)
  return { many, onlyOwnNote: many && someNotOwn, clearSelection: fromSelection }
}

/** Names stand before the messages only when several people wrote them. */
export function selectionCopyText(rows: readonly Message[]): string {
  const texts = rows.filter((row) => !row.isDeleted && isText(row))
  const isOneVoice = new Set(texts.map((row) => row.senderId)).size <= 1
  return texts
    .map((row) => (isOneVoice ? row.content : `${row.senderName ?? ''}: ${row.content}`))
    .join('\n\n')
}
