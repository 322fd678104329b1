import { createContext, type ReactNode, useContext, useState } from 'react'
import {
  type CellRendererProps,
  type LayoutChangeEvent,
  StyleSheet,
  useWindowDimensions,
  View,
} from 'react-native'
import { Glide } from './Glide'
import {
  type CellMove,
  type Keys,
  makeHeightBook,
  type Moves,
  reorderShifts,
  sameOrder,
} from './listMoveRules'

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

/** A cell that has come since the latest move stays where it is. */
function useCellMove(key: string, moves: Moves | null): CellMove {
  const { seq = 0, limit = 0, shifts } = moves ?? {}
  const [first] = useState(seq)
  return { seq, limit, shift: (seq !== first && shifts?.get(key)) || 0 }
}

/** The cell of a list whose rows glide to their new places. */
export function MoveCell<Item>({
  cellKey,
  children,
  style,
  onLayout,
  onFocusCapture,
}: CellRendererProps<Item>) {
  const moves = useContext(MovesContext)
  const move = useCellMove(cellKey, moves)
  const noteHeight = (event: LayoutChangeEvent) => {
    moves?.heights.note(cellKey, event.nativeEvent.layout.height)
    onLayout?.(event)
  }
  // The list listens to it, though the view's type does not know it.
  const focus = { onFocusCapture }
  return (
    <View style={[style, move.shift > 0 && styles.above]} onLayout={noteHeight} {...focus}>
      <Glide move={move}>{children}</Glide>
    </View>
  )
}

const styles = StyleSheet.create({
  // A row on its way up passes over those that make room for it.
  above: { zIndex: 1 },
})
