import { createContext, type ReactNode, useContext, useLayoutEffect, useRef, useState } from 'react'
import {
  type CellRendererProps,
  type LayoutChangeEvent,
  StyleSheet,
  useWindowDimensions,
  View,
} from 'react-native'
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated'
import { easing } from '@/ui/motion'
import {
  type Keys,
  makeHeightBook,
  type Moves,
  moveOffset,
  reorderShifts,
  restingInner,
  restingSlop,
  sameOrder,
} from './listMoveRules'

const GLIDE = { duration: 180, easing: easing.decel }

interface ListMovesOptions {
  /** Else a new order simply stands there. */
  enabled: boolean
  /** What the list shows; another choice of rows is no move. */
  group: string
}

/** Tells the cells of a list how far a change of its order moves them, in the drawing that shows the order. */
export function useListMoves(keys: Keys, { enabled, group }: ListMovesOptions): Moves {
  const { height: limit } = useWindowDimensions()
  const [shown, setShown] = useState(() => ({
    keys,
    group,
    moves: { seq: 0, shifts: new Map(), limit, heights: makeHeightBook() } as Moves,
  }))
  if (group === shown.group && sameOrder(shown.keys, keys)) return shown.moves

  const { seq, heights } = shown.moves
  const shifts =
    enabled && group === shown.group ? reorderShifts(shown.keys, keys, heights.of) : new Map<string, number>()
  const moves = shifts.size > 0 ? { seq: seq + 1, shifts, limit, heights } : shown.moves
  setShown({ keys, group, moves })
  return moves
}

const MovesContext = createContext<Moves | null>(null)

export function ListMovesScope({ moves, children }: { moves: Moves; children: ReactNode }) {
  return <MovesContext value={moves}>{children}</MovesContext>
}

/** What the moves so far have made of a cell. `outer` only ever adds up: see `MoveCell`. */
function useTakenMoves(key: string, moves: Moves | null): { outer: number; rises: boolean } {
  const seq = moves?.seq ?? 0
  const [taken, setTaken] = useState({ seq, outer: 0, rises: false })
  if (!moves || taken.seq === seq) return taken

  const shift = moves.shifts.get(key) ?? 0
  const next = {
    seq,
    outer: shift ? moveOffset(taken.outer, shift, moves.limit) : taken.outer,
    rises: shift > 0,
  }
  setTaken(next)
  return next
}

/**
 * The cell of a list whose rows glide to their new places. A move sets the outer offset together with the new
 * order, so that the row still shows at its old place; the inner one then glides back by as much. Nothing is
 * ever set back: the two could not be in the same frame.
 */
export function MoveCell<Item>({
  cellKey,
  children,
  style,
  onLayout,
  onFocusCapture,
}: CellRendererProps<Item>) {
  const moves = useContext(MovesContext)
  const { outer, rises } = useTakenMoves(cellKey, moves)
  const inner = useSharedValue(0)
  const rested = useRef(0)

  useLayoutEffect(() => {
    if (rested.current === outer) return
    rested.current = outer
    inner.set(withTiming(restingInner(outer), GLIDE))
  }, [outer, inner])

  const glide = useAnimatedStyle(() => ({ transform: [{ translateY: inner.get() }] }))
  const noteHeight = (event: LayoutChangeEvent) => {
    moves?.heights.note(cellKey, event.nativeEvent.layout.height)
    onLayout?.(event)
  }
  // The list listens to it, though the view's type does not know it.
  const focus = { onFocusCapture }
  return (
    <View style={[style, rises && styles.above]} onLayout={noteHeight} {...focus}>
      <View
        style={{ transform: [{ translateY: outer }] }}
        hitSlop={restingSlop(outer)}
        pointerEvents="box-none"
        collapsable={false}
      >
        <Animated.View style={glide} pointerEvents="box-none" collapsable={false}>
          {children}
        </Animated.View>
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  // A row on its way up passes over those that make room for it.
  above: { zIndex: 1 },
})
