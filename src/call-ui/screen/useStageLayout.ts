import { useCallback, useMemo, useState } from 'react'
import type { EdgeInsets } from 'react-native-safe-area-context'
import { callLayout, type FocusChoice, focusOf } from '../stage/layoutRules'
import { PIP_DEFAULT_CORNER } from '../stage/pipRules'
import type { BoxSize, CallPerson } from '../stage/stageTypes'

/** Where the small picture was last thrown, for as long as the app runs. */
let lastCorner = PIP_DEFAULT_CORNER

interface StageInput {
  people: CallPerson[]
  /** Who shares a screen. */
  sharers: number[]
  size: BoxSize
  insets: EdgeInsets
  /** Of the header and of the buttons. */
  headerH: number
  controlsH: number
  chromeShown: boolean
}

/** A state that falls back to its beginning whenever the key changes. */
function useResetState<Value>(initial: Value, key: string): [Value, (value: Value) => void] {
  const [state, setState] = useState({ value: initial, key })
  if (state.key !== key) setState({ value: initial, key })
  const set = useCallback((value: Value) => setState((old) => ({ ...old, value })), [])
  return [state.key === key ? state.value : initial, set]
}

/** Who stands where, and what the user chose about it. */
export function useStageLayout(input: StageInput) {
  const { people, sharers, size, insets, headerH, controlsH, chromeShown } = input
  const videoKey = people.map(({ id, video }) => `${id}:${Number(video)}`).join()
  const [swapped, setSwapped] = useResetState(false, videoKey)
  const [choice, setChoice] = useResetState<FocusChoice>('auto', sharers.join())
  const [corner, setCorner] = useState(lastCorner)

  const layout = useMemo(() => {
    const withVideo = people.filter(({ video }) => video).map(({ id }) => id)
    const focus = focusOf(choice, sharers, withVideo)
    const hidesOverTiles = focus !== null && size.w > size.h
    const keepsRoom = chromeShown || !hidesOverTiles
    return callLayout({
      people,
      screen: size,
      swapped,
      corner,
      focus,
      grid: {
        top: keepsRoom ? headerH : insets.top,
        bottom: keepsRoom ? controlsH : insets.bottom,
      },
      pip: {
        side: 16 + Math.max(insets.left, insets.right),
        top: chromeShown ? headerH + 12 : insets.top + 16,
        bottom: chromeShown ? controlsH + 12 : insets.bottom + 16,
      },
    })
  }, [people, sharers, choice, size, swapped, corner, insets, headerH, controlsH, chromeShown])

  const [slots, setSlots] = useState({ now: layout.slots, before: layout.slots })
  if (slots.now !== layout.slots) setSlots({ now: layout.slots, before: slots.now })

  const snap = useCallback((index: number) => {
    lastCorner = index
    setCorner(index)
  }, [])
  const swap = useCallback(() => setSwapped(!swapped), [setSwapped, swapped])
  return { layout, slotsBefore: slots.before, corner, snap, swap, focusOn: setChoice }
}
