import type { OwnWindow } from '@/platform/types'

/** A phone has one window, for which the other stores are enough. */
export const ownWindow: OwnWindow = {
  read: () => null,
  write: () => {},
}
