/** What the program in a web page is told by the app. */
export interface PageConfig {
  /** Beginnings of the event names that reach the page. */
  prefixes: readonly string[]
  /** Whole names that do. */
  events: readonly string[]
  /** A pattern of the paths on which the page may stay. */
  stay: string
  world: boolean
}

/** How many binary frames still belong to an event that was dropped. */
export interface FilterState {
  skip: number
}

export type EventFilter = ReturnType<typeof createEventFilter>

const RECORD_SEPARATOR = '\x1e'
const NOTHING = '6'
/** The head of a message: its kind, attachments, namespace, acknowledgement and event name. */
const EVENT = /^4([25])(?:([^-[/]*)-)?(?:\/[^,]*,)?\d*\["((?:[^"\\]|\\.)*)"/

/**
 * Judges what the service sends to the page's own connection (Socket.IO over Engine.IO 4): only events of
 * this kind of page pass, and never those of the user's chats.
 */
export function createEventFilter({ prefixes, events }: Pick<PageConfig, 'prefixes' | 'events'>) {
  const isForPage = (name: string) =>
    events.includes(name) || prefixes.some((prefix) => name.startsWith(prefix))

  function passesText(packet: string, state: FilterState): boolean {
    const [, kind, attachments, name] = EVENT.exec(packet) ?? []
    if (name === undefined || isForPage(name)) return true
    if (kind === '5') state.skip += Number(attachments) || 0
    return false
  }

  function passesBinary(state: FilterState): boolean {
    if (state.skip === 0) return true
    state.skip -= 1
    return false
  }

  /** Several packets in one answer, as polling brings them. */
  function filterPayload(state: FilterState, payload: string): string {
    const kept = payload
      .split(RECORD_SEPARATOR)
      .filter((packet) => (packet.startsWith('b') ? passesBinary(state) : passesText(packet, state)))
    // The page's client would take an empty answer for a failure.
    return kept.length > 0 ? kept.join(RECORD_SEPARATOR) : NOTHING
  }

  return { passesText, passesBinary, filterPayload }
}
