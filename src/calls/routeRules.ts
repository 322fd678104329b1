const KINDS = ['speaker', 'earpiece', 'bluetooth', 'wired', 'usb'] as const
const NAME_LENGTH = 40

/** Where call audio can play. */
export type AudioRoute = (typeof KINDS)[number]

/** As the phone names it; its kind may be one that the app does not know. */
export interface RouteDevice {
  kind: string
  name?: string
}

export interface RouteRow {
  kind: AudioRoute
  name: string
  current: boolean
}

/** Otherwise there is nothing to choose but the loudspeaker. */
export const routeSheetWanted = (routes: readonly RouteDevice[]): boolean =>
  routes.some(({ kind }) => kind === 'bluetooth' || kind === 'wired' || kind === 'usb')

export const readRoute = (kind: unknown): AudioRoute | null => KINDS.find((known) => known === kind) ?? null

export function routeRows(routes: readonly RouteDevice[], current: string | null): RouteRow[] {
  return KINDS.flatMap((kind) => {
    const route = routes.find((candidate) => candidate.kind === kind)
    if (!route) return []
    const name = (route.name ?? '').trim().slice(0, NAME_LENGTH)
    return [{ kind, name, current: kind === current }]
  })
}
