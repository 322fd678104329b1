import type { ReactNode } from 'react'

export interface LayerProps {
  /** False while the layer leaves: the keys and the focus belong to what lies below again. */
  active?: boolean
  /** The back key, which a layer keeps from everything below it. */
  onBack: () => void
  /** Whether the layer reaches under the phone's navigation bar. */
  underNavigationBar?: boolean
  children: ReactNode
}
