import type { ChannelsState } from './channelsState'

type Servers = Pick<ChannelsState, 'servers' | 'details'>
export type ServersChange = (held: Servers) => Partial<Servers>

/** What happened while an answer about servers was on its way. */
export interface ServersNews {
  /** Does again what the answer may not know of. */
  addTo: (answered: Servers) => Servers
  /** Servers where messages came: whether the answer counts them cannot be told. */
  written: ReadonlySet<number>
}

export type ServerChanges = ReturnType<typeof createServerChanges>

/** What events and actions change in the servers must outlast every list that was asked for before. */
export function createServerChanges(get: () => Servers) {
  const journals = new Set<{ changes: ServersChange[]; written: Set<number> }>()

  return {
    /** The servers after a change that may be done twice. */
    changedServers(change: ServersChange): Partial<Servers> {
      for (const { changes } of journals) changes.push(change)
      return change(get())
    },

    /** The same after one that counts a message. */
    countedServers(serverId: number, change: ServersChange): Partial<Servers> {
      for (const { written } of journals) written.add(serverId)
      return change(get())
    },

    async withNews<Answer>(asking: Promise<Answer>): Promise<{ answer: Answer; news: ServersNews }> {
      const journal = { changes: [] as ServersChange[], written: new Set<number>() }
      journals.add(journal)
      try {
        const answer = await asking
        const addTo = (answered: Servers) =>
          journal.changes.reduce((held, change) => ({ ...held, ...change(held) }), answered)
        return { answer, news: { addTo, written: journal.written } }
      } finally {
        journals.delete(journal)
      }
    },
  }
}
