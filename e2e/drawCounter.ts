import type { Page } from 'playwright-core'

type Counting = typeof globalThis & {
  draws: { commits: number; props: string[]; found: Record<string, unknown>[] }
}

/**
 * React tells its developer tools of every commit, in a release build too, and marks in it the components
 * that it has drawn. They have lost their names, but can be told by their props.
 */
const LISTEN = `
  const DRAWN = 1
  const MEMO = 15
  globalThis.draws = { commits: 0, props: [], found: [] }
  const isWanted = ({ tag, memoizedProps }) =>
    tag === MEMO && draws.props.length > 0 && draws.props.every((name) => name in Object(memoizedProps))

  function visit(fiber, before) {
    if ((!before || fiber.flags & DRAWN) && isWanted(fiber)) draws.found.push(fiber.memoizedProps)
    // The same children: nothing below was looked at.
    if (before && fiber.child === before.child) return
    for (let child = fiber.child; child; child = child.sibling) visit(child, child.alternate)
  }
  globalThis.__REACT_DEVTOOLS_GLOBAL_HOOK__ = {
    supportsFiber: true,
    renderers: new Map(),
    inject: () => 1,
    onCommitFiberRoot: (_, { current }) => {
      draws.commits += 1
      if (draws.props.length > 0) visit(current, current.alternate)
    },
    onCommitFiberUnmount() {},
    onPostCommitFiberRoot() {},
    checkDCE() {},
  }
`

/** Must be called before the app loads. */
export async function listenToDraws(page: Page): Promise<void> {
  await page.addInitScript(LISTEN)
}

/** How often React has drawn anything since the page loaded. */
export const commitsSoFar = (page: Page): Promise<number> =>
  page.evaluate(() => (globalThis as Counting).draws.commits)

/** Counts from now on how often memoised components with these props are drawn. */
export const countDraws = (page: Page, ...props: string[]): Promise<void> =>
  page.evaluate((props) => {
    Object.assign((globalThis as Counting).draws, { props, found: [] })
  }, props)

/** What the drawn components were given as `prop`, as JSON where it is a record. */
export const drawnWith = (page: Page, prop: string): Promise<string[]> =>
  page.evaluate(
    (prop) => (globalThis as Counting).draws.found.map((props) => JSON.stringify(props[prop])),
    prop,
  )
