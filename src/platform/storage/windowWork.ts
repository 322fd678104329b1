import type { WindowWork } from '@/platform/types'

/** A phone has one window. */
export const windowWork: WindowWork = {
  announce: () => {},
  finished: async () => false,
  isUnderWay: async () => false,
  inTurn: (_name, work) => void work(),
}
