import type { Codes } from '../accounts/codes'
import type { Sessions } from '../accounts/sessions'
import type { Tickets } from '../accounts/tickets'
import type { LiveKit } from '../livekit/liveKit'
import type { Clock } from './clock'
import type { Faults } from './faults'
import type { Live } from './live'
import type { Log } from './log'
import type { Options } from './options'
import type { Tries } from './tries'
import type { World } from './world'

/** What every route and event works with. */
export interface Service {
  /** Replaced as a whole when a test resets the service. */
  world: World
  options: Options
  readonly clock: Clock
  readonly sessions: Sessions
  readonly live: Live
  readonly liveKit: LiveKit
  readonly codes: Codes
  readonly tickets: Tickets
  readonly tries: Tries
  readonly faults: Faults
  readonly log: Log
  /** The same machine under another name: a bank is never on the service's own address. */
  readonly bankUrl: () => string
  /** Where uploaded files lie. */
  readonly filesFolder: string
  /** Files of the demo world that nobody has asked for yet, by name. */
  readonly promisedFiles: Map<string, () => Buffer>
}
