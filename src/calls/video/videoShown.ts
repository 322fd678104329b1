let surfaces = 0
let isOnScreen = true
let isShown = false
const listeners = new Set<(shown: boolean) => void>()

function settle(): void {
  const shown = surfaces > 0 && isOnScreen
  if (shown === isShown) return
  isShown = shown
  for (const listener of [...listeners]) listener(shown)
}

/** Whether anybody could see call video now; otherwise none is fetched. */
export const videoShownNow = (): boolean => isShown

export function onVideoShown(listener: (shown: boolean) => void): () => void {
  listeners.add(listener)
  return () => listeners.delete(listener)
}

export function setAppOnScreen(onScreen: boolean): void {
  isOnScreen = onScreen
  settle()
}

/** Counts a place where call video can be seen, until it is released. */
export function showCallVideo(): () => void {
  let isCounted = true
  surfaces += 1
  settle()
  return () => {
    if (!isCounted) return
    isCounted = false
    surfaces -= 1
    settle()
  }
}
