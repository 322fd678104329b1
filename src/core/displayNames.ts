import { create } from 'zustand'
import { useShallow } from 'zustand/react/shallow'
import { pickName, pickNameWithOwn, type NameMaps } from './nameRules'

type UserId = number | null | undefined

const useSource = create<Required<NameMaps>>(() => ({ nicknames: {}, saved: {}, own: {} }))

/**
 * Where names come from. The contacts store hands its maps over at every change: calls and notices need
 * names too, and could not import that store without a circle.
 */
export function setNameSource(maps: Required<NameMaps>): void {
  useSource.setState(maps, true)
}

/** For code that draws nothing. */
export function shownName(userId: UserId, fallback: string): string {
  return userId ? pickName(userId, fallback, useSource.getState()) : fallback
}

export function useName(userId: UserId, fallback: string, given?: string | null): string {
  return useSource((maps) => (userId ? pickName(userId, fallback, maps, given) : fallback))
}

export function useNameWithOwn(userId: UserId, fallback: string): { name: string; own: string | null } {
  return useSource(
    useShallow((maps) => (userId ? pickNameWithOwn(userId, fallback, maps) : { name: fallback, own: null })),
  )
}

/** One record as long as no name changes. */
export function useNameMaps(): Required<NameMaps> {
  return useSource()
}
