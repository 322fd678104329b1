import type { ComponentProps } from 'react'
import { PopBadge } from '@/ui/motion/PopBadge'
import { useLateStart } from './useLateStart'

/** A badge that most rows never show. */
export function LateBadge({ visible, ...rest }: ComponentProps<typeof PopBadge>) {
  const { built, on } = useLateStart(visible)
  return built ? <PopBadge visible={on} {...rest} /> : null
}
