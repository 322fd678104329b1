import { clamp } from '@/ui/motion/motionRules'
import { focusRects, gridRects } from './gridRules'
import { DEFAULT_ASPECT, pipCorners, type PipMargins, pipSize } from './pipRules'
import type { BoxSize, CallLayout, CallPerson, CallSlot, SlotKind } from './stageTypes'

interface LayoutInput {
  people: CallPerson[]
  screen: BoxSize
  /** Kept free above and below the tiles. */
  grid: { top: number; bottom: number }
  pip: PipMargins
  /** The two of a duo change places. */
  swapped: boolean
  /** Of the small picture. */
  corner: number
  focus: number | null
}

interface DuoRoles {
  big: CallPerson
  small: CallPerson | null
}

/** Who fills the screen and who floats over it; null when nobody does. */
export function duoRoles(people: CallPerson[], swapped: boolean): DuoRoles | null {
  if (people.length > 2 || !people.some(({ video }) => video)) return null
  const me = people.find(({ isMe }) => isMe)
  const other = people.find(({ isMe }) => !isMe)
  const only = people.length === 1 ? people[0] : undefined
  if (only) return { big: only, small: null }
  if (!me || !other) return null
  if (!me.video) return { big: other, small: null }
  const big = other.video !== swapped ? other : me
  return { big, small: big === me ? other : me }
}

export function callLayout(input: LayoutInput): CallLayout {
  const roles = duoRoles(input.people, input.swapped)
  return roles ? duoLayout(input, roles) : gridLayout(input)
}

const slotsOf = (people: CallPerson[], slotOf: (person: CallPerson, index: number) => CallSlot) =>
  Object.fromEntries(people.map((person, index) => [person.id, slotOf(person, index)]))

function gridLayout({ people, screen, grid, focus }: LayoutInput): CallLayout {
  const height = screen.h - grid.top - grid.bottom
  const focusIndex = people.length > 1 ? people.findIndex(({ id }) => id === focus) : -1
  const tiles =
    focusIndex < 0
      ? gridRects(people.length, screen.w, height)
      : { ...focusRects(people.length, focusIndex, screen.w, height), columns: 1 }
  return {
    mode: 'grid',
    slots: slotsOf(people, (_person, index) => {
      const rect = tiles.rects[index] ?? { x: 0, y: 0, w: 0, h: 0 }
      return { ...rect, y: rect.y + grid.top, kind: 'tile' }
    }),
    contentHeight: Math.max(screen.h, grid.top + tiles.height + grid.bottom),
    big: null,
    small: null,
    corners: [],
    columns: tiles.columns,
    focus: focusIndex < 0 ? null : focus,
  }
}

function duoLayout({ people, screen, pip, corner }: LayoutInput, { big, small }: DuoRoles): CallLayout {
  const aspect = small?.video && small.aspect > 0 ? small.aspect : DEFAULT_ASPECT
  const corners = pipCorners(screen, pipSize(screen.w, aspect), pip)
  const floating = corners[clamp(Math.round(corner), 0, 3)] ?? { x: 0, y: 0, w: 0, h: 0 }
  return {
    mode: 'duo',
    slots: slotsOf(people, (person) => {
      if (person === big) return { kind: 'stage', x: 0, y: 0, ...screen }
      return { ...floating, kind: person === small ? 'pip' : 'hidden' }
    }),
    contentHeight: screen.h,
    big: big.id,
    small: small?.id ?? null,
    corners,
    columns: 1,
    focus: null,
  }
}

const TIERS = { pip: 3, hidden: 3, tile: 1, stage: 0 } as const

/** What lies above what. A layer is made anew when its tier changes. */
export const layerTier = (kind: SlotKind): 0 | 1 | 3 => TIERS[kind]

export const layerKey = (userId: number, kind: SlotKind): string => `${userId}:${layerTier(kind)}`

/** Where a new layer takes over from the one that it replaces. */
export const layerFrom = (previous: CallSlot | undefined, slot: CallSlot): CallSlot | undefined =>
  previous && layerTier(previous.kind) !== layerTier(slot.kind) ? previous : undefined

/** 'auto': whoever shares a screen; null: nobody. */
export type FocusChoice = number | null | 'auto'

export function focusOf(choice: FocusChoice, sharers: number[], withVideo: number[]): number | null {
  const wanted = choice === 'auto' ? sharers.findLast((id) => withVideo.includes(id)) : choice
  return wanted != null && withVideo.includes(wanted) ? wanted : null
}

interface ChromeState {
  mode: CallLayout['mode']
  bigHasVideo: boolean
  screenReader: boolean
  /** Something asks for it to stay. */
  held: boolean
  /** A focused tile on a wide screen. */
  focusSideways: boolean
}

/** Whether the header and the buttons may go by themselves. */
export function chromeAutoHides({ mode, bigHasVideo, screenReader, held, focusSideways }: ChromeState) {
  return (mode === 'duo' ? bigHasVideo : focusSideways) && !screenReader && !held
}

export const CHROME_HIDE_MS = 4000
