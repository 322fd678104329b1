import { type RefObject, useLayoutEffect, useRef } from 'react'

interface ScrollingList {
  scrollToOffset: (to: { offset: number; animated: boolean }) => void
}

/** For a list below its search field: wherever it was scrolled to, what is found shows from its beginning. */
export function useTopOfFound<List extends ScrollingList>(typed: string): RefObject<List | null> {
  const list = useRef<List>(null)
  const last = useRef(typed)
  useLayoutEffect(() => {
    if (last.current === typed) return
    last.current = typed
    list.current?.scrollToOffset({ offset: 0, animated: false })
  }, [typed])
  return list
}
