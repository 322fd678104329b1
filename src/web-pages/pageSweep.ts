import { create } from 'zustand'

/**
 * A page that is torn away, by a sign-out say, has no time to forget the session it was given. Once no page
 * is open any more, one that nobody sees does it.
 */
export const usePageSweep = create(() => ({ open: 0, isDue: false }))

/** The answer is called when the page goes. */
export function pageOpened(): () => void {
  usePageSweep.setState(({ open }) => ({ open: open + 1 }))
  return () => usePageSweep.setState(({ open }) => ({ open: open - 1, isDue: true }))
}

export const pageSwept = (): void => usePageSweep.setState({ isDue: false })
