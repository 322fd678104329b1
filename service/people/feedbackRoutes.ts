/*
 * Builds the handlers that take a user's feedback, page through what they sent before and accept
 * reports about a person or a message. Feedback lives on the account itself, newest first, while
 * the hourly limits are counted in service.tries under one key per purpose and user. Both POST
 * handlers check the input first and count the attempt last, so a request refused for bad input
 * uses up none of the allowance.
 */
import { LIMITS, type Feedback } from '@/core/protocol'
import { HOUR } from '../base/clock'
import { refuse } from '../base/refusal'
import type { Routes } from '../base/routes'
import type { Service } from '../base/service'
import { nextId, type Account, type StoredMessage } from '../base/world'
import { messageIn } from '../chats/messageStore'
import { roomRights } from '../servers/serverRights'

const FEEDBACK_PAGE = 20
const FEEDBACK_AN_HOUR = 10
const REPORTS_AN_HOUR = 20
const REASONS = ['scam', 'unethical', 'violence', 'spam', 'false'] as const

/** What users tell the team: feedback, and reports of others. */
export function feedbackRoutes(service: Service): Routes {
  // Counts before adding: with most at 10, the tenth call within the hour sees 9 and passes, the
  // next sees 10 and is refused. A refused call never reaches add.
  const slowDown = (me: Account, what: string, most: number, refused: () => never) => {
    const key = `${what}:${me.user.id}`
    if (service.tries.count(key, HOUR) >= most) refused()
    service.tries.add(key)
  }

  return {
    'POST /feedback': ({ me, body }) => {
      const kind = body.oneOf('kind', ['bug', 'idea'])
      const text = body.text('text', LIMITS.feedback).trim()
      if (text.length < LIMITS.feedbackMin) refuse(400, 'report.tooShort', { code: 'too_short' })
      slowDown(me, 'feedback', FEEDBACK_AN_HOUR, () => refuse(429, 'report.rate', { code: 'rate' }))
      const createdAt = service.clock.time()
      const entry: Feedback = {
        id: nextId(service.world),
        kind,
        text,
        createdAt,
        status: 'new',
        decision: null,
        reply: null,
      }
      // Newest goes first; the paging below slices from the front and relies on it.
      me.feedback.unshift(entry)
    },

    'GET /feedback/mine': ({ me, query }) => {
      const before = query.optionalId('before') ?? Infinity
      const older = me.feedback.filter((entry) => entry.id < before)
      // With 21 older entries this gives 20 and more is true; with exactly 20 it is false.
      return { items: older.slice(0, FEEDBACK_PAGE), more: older.length > FEEDBACK_PAGE }
    },

    'POST /reports': ({ me, body }) => {
      const kind = body.oneOf('kind', ['user', 'message'])
      if (!REASONS.some((reason) => reason === body.raw('reason'))) {
        refuse(400, 'abuse.cantReport', { code: 'bad_reason' })
      }
      body.optionalText('note', LIMITS.reportNote)
      const reported =
        kind === 'user'
          ? service.world.accounts.get(body.id('userId'))?.user.id
          : visibleMessage(service, me, body.id('messageId'))?.senderId
      if (reported === undefined) refuse(404, 'abuse.gone', { code: 'not_found' })
      if (reported === me.user.id) refuse(400, 'abuse.cantReport', { code: 'own' })
      slowDown(me, 'report', REPORTS_AN_HOUR, () => refuse(429, 'abuse.rate', { code: 'rate' }))
    },
  }
}

/** A message by its id alone, if this user can see it anywhere. */
function visibleMessage(service: Service, me: Account, id: number): StoredMessage | null {
  const userId = me.user.id
  for (const chat of service.world.chats.values()) {
    const message = chat.members.has(userId) ? messageIn(chat, id) : null
    if (message && !message.isDeleted) return message
  }
  for (const room of service.world.rooms.values()) {
    const message = messageIn(room, id)
    const community = service.world.communities.get(room.serverId)
    if (!message || message.isDeleted || !community) continue
    // The first room holding the message decides. Without rights there the answer is null, which
    // the caller reports just like a missing message.
    return roomRights(service.clock, community, room, userId) === 0 ? null : message
  }
  return null
}
