import { SessionOver } from '@/core/session/sessionGuard'
import { newsOver } from '@/messaging/newsOver'
import { monotonicNow } from '@/platform/device/monotonic'
import type { ChannelsState } from './channelsState'

type Servers = Pick<ChannelsState, 'servers' | 'details'>
export type ServersChange = (held: Servers) => Partial<Servers>

interface Question {
  /** The id of a server, or the list of them. */
  about: number | 'list'
}

/** An answer about servers that is still the newest. */
export interface ServersAnswer<Answer> {
  answer: Answer
  /** By the monotonic clock. */
  askedAt: number
  /** Does again what the answer may not know of. */
  withNews: (answered: Servers) => Servers
}

export type ServerChanges = ReturnType<typeof createServerChanges>

/** What events and actions change in the servers must outlast every answer that was asked for before. */
export function createServerChanges(get: () => Servers) {
  const news = newsOver<Servers>()
  /** Those without an answer, the oldest first. */
  const questions = new Set<Question>()

  function voidOlder(answered: Question): void {
    for (const question of questions) {
      if (question === answered) return
      if (question.about === answered.about) questions.delete(question)
    }
  }

  return {
    /** The servers after the change. */
    changedServers(change: ServersChange): Servers {
      const { servers, details } = get()
      return news.noted((held) => ({ ...held, ...change(held) }))({ servers, details })
    },

    /** null for an answer, or a failure, that came after a newer answer or after the end of the session. */
    async askServers<Answer>(
      about: Question['about'],
      asking: Promise<Answer>,
    ): Promise<ServersAnswer<Answer> | null> {
      const question: Question = { about }
      const askedAt = monotonicNow()
      const { withNews, end } = news.begin()
      questions.add(question)
      try {
        const answer = await asking
        if (!questions.has(question)) return null
        voidOlder(question)
        return { answer, askedAt, withNews }
      } catch (failure) {
        if (failure instanceof SessionOver || !questions.has(question)) return null
        throw failure
      } finally {
        end()
        questions.delete(question)
      }
    },
  }
}
