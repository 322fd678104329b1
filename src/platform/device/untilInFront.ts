import { foreground } from './foreground'

/** For the next time that the app comes to the front. */
export const untilBackInFront = (): Promise<void> =>
  new Promise((resolve) => {
    const unlisten = foreground.listen((active) => {
      if (!active) return
      unlisten()
      resolve()
    })
  })

export async function untilInFront(): Promise<void> {
  if (!foreground.isActive()) await untilBackInFront()
}
