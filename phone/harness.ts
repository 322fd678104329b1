import type { RunningService } from '../service/startService'
import type { Storage } from './nativeSide'
import type { Phone } from './phone'

export interface PhoneContext {
  service: RunningService
  /** A phone that is switched on, its app closed. With the storage of another one it goes on where that ended. */
  phone(storage?: Storage): Phone
}

export interface PhoneTest {
  name: string
  /** Fails also when one of the apps complains. */
  run(context: PhoneContext): Promise<void>
}
