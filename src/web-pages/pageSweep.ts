import { create } from 'zustand'
import { followSession } from '@/core/session/followSession'
import { files } from '@/platform/storage/files'
import { windowWork } from '@/platform/storage/windowWork'

/** Stands on the disk for as long as a page may still know the session that it was given. */
const NOTE = 'tavik-page.json'
const OPEN_PAGES = 'tavik.pages'

/**
 * A page that is torn away, by a sign-out or with the whole app, has no time to forget the session. Once no
 * page is open any more, one that nobody sees does it.
 */
export const usePageSweep = create(() => ({ open: 0, isDue: false }))

/** The answer is called when the page goes. */
export function pageOpened(): () => void {
  let end = () => {}
  windowWork.announce(OPEN_PAGES, new Promise<void>((resolve) => (end = resolve)))
  files.write(NOTE, '{}')
  usePageSweep.setState(({ open }) => ({ open: open + 1 }))
  return () => {
    end()
    usePageSweep.setState(({ open }) => ({ open: open - 1, isDue: true }))
  }
}

export function pageSwept(): void {
  files.remove(NOTE)
  sweepGivenUp()
}

/** The next sign-in, sign-out or start tries again. */
export const sweepGivenUp = (): void => usePageSweep.setState({ isDue: false })

/** What an app that died left behind; another window may still show its page. */
async function sweepLeftovers(): Promise<void> {
  if (files.read(NOTE) === null) return
  await windowWork.finished(OPEN_PAGES)
  usePageSweep.setState({ isDue: files.read(NOTE) !== null })
}
followSession({ begin: sweepLeftovers, end: sweepLeftovers })
// The app may start with nobody signed in.
void sweepLeftovers()
