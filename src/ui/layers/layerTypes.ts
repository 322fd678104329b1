import type { ReactNode } from 'react'

export interface LayerProps {
  /** False while the layer leaves: what lies below may be touched again. */
  active?: boolean
  /** The back key, which a layer keeps from everything below it. */
  onBack: () => void
  /** Whether the layer reaches under the phone's navigation bar. */
  underNavigationBar?: boolean
  children: ReactNode
}
