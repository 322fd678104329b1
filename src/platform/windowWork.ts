import type { WindowWork } from './types'

/** A phone has one window. */
export const windowWork: WindowWork = {
  announce: () => {},
  finished: async () => false,
}
