import { MINUTE, timeOf } from '../base/clock'
import type { Service } from '../base/service'
import type { Account, Chat, Room, StoredMessage } from '../base/world'
import { mentionsIn } from '../chats/drafts'
import { emptyMessage, isRoom, storeMessage } from '../chats/messageStore'

/** One message of the demo world. */
export interface Line extends Partial<StoredMessage> {
  by: Account
  text?: string
  /** Minutes since the line before; 1 when left out. */
  gap?: number
  /** An earlier line of the same script. */
  answers?: Line
  likes?: [string, Account][]
  gone?: boolean
}

/** Collects what everybody says, then stores it in the order of time, as message ids must rise with it. */
export class Script {
  private readonly planned: { place: Chat | Room; at: number; line: Line }[] = []

  constructor(private readonly service: Service) {}

  /** A stretch of talk whose last line was said that many minutes ago. */
  talk(place: Chat | Room, endedAgo: number, lines: Line[]): void {
    let at = this.service.clock.now() - endedAgo * MINUTE
    for (const line of lines.toReversed()) {
      this.planned.push({ place, at, line })
      at -= (line.gap ?? 1) * MINUTE
    }
  }

  store(): void {
    const stored = new Map<Line, StoredMessage>()
    this.planned.sort((one, other) => one.at - other.at)
    for (const { place, at, line } of this.planned) {
      const message = this.storeLine(place, at, line, line.answers && stored.get(line.answers))
      stored.set(line, message)
    }
  }

  private storeLine(place: Chat | Room, at: number, line: Line, answered?: StoredMessage): StoredMessage {
    const { by, text, gap: _gap, answers: _answers, likes = [], gone, ...rest } = line
    const message = storeMessage(this.service, place, {
      type: 'text',
      content: text ?? '',
      ...rest,
      senderId: by.user.id,
      replyTo: answered?.id ?? null,
      reactions: likes.map(([emoji, account]) => ({ emoji, userId: account.user.id })),
      createdAt: timeOf(at),
    })
    if (text?.includes('@')) this.findMentions(place, message)
    if (gone) emptyMessage(message)
    return message
  }

  private findMentions(place: Chat | Room, message: StoredMessage): void {
    const { accounts, communities } = this.service.world
    const community = isRoom(place) ? communities.get(place.serverId) : null
    const members = community ? community.members : isRoom(place) ? new Map<number, unknown>() : place.members
    const mentions = mentionsIn(message.content, {
      people: [...members.keys()].flatMap((id) => accounts.get(id) ?? []),
      roles: community?.roles.filter((role) => !role.isDefault) ?? [],
      everyone: true,
    })
    if (mentions.length > 0) message.meta = { ...message.meta, mentions }
  }
}

/** Everybody has read everything but the last messages of those who are behind. */
export function setReadMarks(place: Chat, behind: [Account, number][] = []): void {
  const markAt = (back: number) => place.messages.at(-1 - back)?.id ?? 0
  for (const seat of place.members.values()) seat.readId = markAt(0)
  for (const [account, count] of behind) {
    const seat = place.members.get(account.user.id)
    if (seat) seat.readId = markAt(count)
  }
}
