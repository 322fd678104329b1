import type { Size } from '@/ui/size'

/** What a menu points at, in the coordinates of the window. */
export type PopoverAnchor = { x: number; y: number } | ({ x: number; y: number } & Size)

export interface PopoverPlacement {
  left: number
  top: number
  /** Set when the menu has to scroll. */
  maxHeight: number | null
  height: number
  headerLeft: number
  headerTop: number
  /** The edges of the menu that lie at the anchor. */
  originX: 'left' | 'right'
  originY: 'top' | 'bottom'
  above: boolean
  /** The corner that the menu grows out of. */
  pivotX: number
  pivotY: number
}

export type PopoverSide = 'left' | 'right'
export type PopoverPreference = 'above' | 'below' | 'auto'

export interface PlaceOptions {
  anchor: PopoverAnchor
  menu: Size
  /** A block drawn above the menu. */
  header?: Size | null
  screen: Size
  insets: { top: number; right: number; bottom: number; left: number }
  margin?: number
  gap?: number
  headerGap?: number
  /** An earlier placement, whose sides carry over. */
  keep?: PopoverPlacement | null
  side?: PopoverSide
  prefer?: PopoverPreference
}

export const isRect = (anchor: PopoverAnchor): anchor is { x: number; y: number } & Size =>
  'width' in anchor && typeof anchor.width === 'number' && typeof anchor.height === 'number'

/** Unlike the gestures' clamp it gives the low end when the range is empty. */
const within = (value: number, low: number, high: number) => Math.max(low, Math.min(high, value))

function opensAbove(
  prefer: PopoverPreference,
  height: number,
  roomAbove: number,
  roomBelow: number,
): boolean {
  const fitsAbove = height <= roomAbove
  const fitsBelow = height <= roomBelow
  if (prefer === 'above') return fitsAbove || roomAbove >= roomBelow
  if (prefer === 'below') return !fitsBelow && roomBelow < roomAbove
  if (fitsBelow) return false
  return fitsAbove || roomAbove > roomBelow
}

/** Where an anchored menu goes, with its header block above it. Only the results are rounded. */
export function placePopover(options: PlaceOptions): PopoverPlacement {
  const { anchor, menu, header = null, screen, insets, margin = 8, headerGap = 8, keep, side } = options
  const size = isRect(anchor)
    ? { width: Math.max(0, anchor.width), height: Math.max(0, anchor.height) }
    : { width: 0, height: 0 }
  const gap = options.gap ?? (isRect(anchor) ? 6 : 2)

  const leftBound = insets.left + margin
  const rightBound = screen.width - insets.right - margin
  const topBound = insets.top + margin
  const bottomBound = screen.height - insets.bottom - margin
  const usableWidth = Math.max(0, rightBound - leftBound)
  const usableHeight = bottomBound - topBound

  const nearerSide = anchor.x + size.width / 2 > screen.width / 2 ? 'right' : 'left'
  const originX = keep?.originX ?? side ?? nearerSide
  const alignedLeft = (width: number, rightEdge: number, leftEdge: number) =>
    within(originX === 'right' ? rightEdge - width : leftEdge, leftBound, rightBound - width)

  const menuWidth = Math.min(menu.width, usableWidth)
  const left = alignedLeft(menuWidth, anchor.x + size.width, anchor.x)
  const headerLeft = header ? alignedLeft(Math.min(header.width, usableWidth), left + menuWidth, left) : left

  const headerPart = header ? header.height + headerGap : 0
  const blockHeight = headerPart + menu.height
  const startBelow = anchor.y + size.height + gap
  const endAbove = anchor.y - gap
  const kept = keep && (keep.above ? 'above' : 'below')
  const above = opensAbove(
    kept ?? options.prefer ?? 'auto',
    blockHeight,
    endAbove - topBound,
    bottomBound - startBelow,
  )

  const tooHigh = blockHeight > usableHeight
  const wantedTop = above ? endAbove - blockHeight : startBelow
  const blockTop = tooHigh ? topBound : within(wantedTop, topBound, bottomBound - blockHeight)
  const maxHeight = tooHigh ? Math.max(0, usableHeight - headerPart) : null
  const top = blockTop + headerPart
  const height = maxHeight ?? menu.height

  return {
    left: Math.round(left),
    top: Math.round(top),
    maxHeight: maxHeight === null ? null : Math.round(maxHeight),
    height: Math.round(height),
    headerLeft: Math.round(headerLeft),
    headerTop: Math.round(blockTop),
    originX,
    originY: above ? 'bottom' : 'top',
    above,
    pivotX: Math.round(originX === 'right' ? left + menuWidth : left),
    pivotY: Math.round(above ? top + height : blockTop),
  }
}
