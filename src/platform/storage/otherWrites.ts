import type { Unlisten } from '@/platform/types'

/** A phone has one window. */
export const onOtherWrite =
  (_name: string, _listener: () => void): Unlisten =>
  () => {}
