import type { ReactNode } from 'react'
import type { SharedValue } from 'react-native-reanimated'
import type { HapticKind } from '@/ui/haptics'
import type { PopoverAnchor, PopoverPreference, PopoverSide } from './popoverPlacement'

export interface PopoverItem {
  /** Identity of the row; its position and label when left out. */
  key?: string
  label: string
  /** A second, smaller line. */
  hint?: string
  icon?: ReactNode | ((color: string) => ReactNode)
  onPress?: () => void
  disabled?: boolean
  danger?: boolean
  /** Ends what the other rows began. */
  done?: boolean
  checked?: boolean
  /** Most lines of the label. */
  lines?: number
  /** Opened by the row in place of acting. */
  submenu?: PopoverPage
  /** Acts without closing the menu. */
  keepOpen?: boolean
}

export interface PopoverControl {
  close: () => void
  push: (page: PopoverPage) => void
  back: () => void
  /** The menu's entrance, from 0 to 1. */
  progress: SharedValue<number>
}

type PopoverContent = (control: PopoverControl) => ReactNode

export interface PopoverPage {
  key: string
  title?: string
  items?: readonly PopoverItem[]
  render?: PopoverContent
}

export interface PopoverOptions {
  anchor: PopoverAnchor
  items?: readonly PopoverItem[]
  /** Draws the first page in place of rows. */
  render?: PopoverContent
  /** A block above the card, placed with it. */
  header?: ReactNode | PopoverContent
  width?: number
  prefer?: PopoverPreference
  side?: PopoverSide
  /** Opacity of the layer below; false darkens nothing, but still closes the menu when pressed. */
  dim?: number | false
  haptic?: HapticKind
  accessibilityLabel?: string
  /** The menu starts closing. */
  onClose?: () => void
  /** The menu is gone. */
  onClosed?: () => void
}

export interface PopoverHandle {
  close: () => void
  isOpen: () => boolean
  /** Draws the open menu with these fields changed. */
  update: (changes: Partial<PopoverOptions>) => void
}
