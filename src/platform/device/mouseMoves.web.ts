import { useEffect, useState } from 'react'

const REST_MS = 300

export function useMouseMoves(): boolean {
  const [isMoving, setMoving] = useState(false)
  useEffect(() => {
    let rest: ReturnType<typeof setTimeout> | undefined
    const note = ({ pointerType, movementX, movementY }: PointerEvent) => {
      // Browsers also tell of a mouse at rest, when something else has moved below it.
      if (pointerType !== 'mouse' || (movementX === 0 && movementY === 0)) return
      setMoving(true)
      clearTimeout(rest)
      rest = setTimeout(() => setMoving(false), REST_MS)
    }
    window.addEventListener('pointermove', note, true)
    return () => {
      clearTimeout(rest)
      window.removeEventListener('pointermove', note, true)
    }
  }, [])
  return isMoving
}
