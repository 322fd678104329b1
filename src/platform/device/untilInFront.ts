import { foreground } from './foreground'

export async function untilInFront(): Promise<void> {
  if (foreground.isActive()) return
  await new Promise<void>((resolve) => {
    const unlisten = foreground.listen((active) => {
      if (!active) return
      unlisten()
      resolve()
    })
  })
}
