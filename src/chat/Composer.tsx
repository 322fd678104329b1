import { memo } from 'react'
import type { ComposerProps } from './composerTypes'

export const Composer = memo(function Composer(_props: ComposerProps) {
  return null
})
