import { create } from 'zustand'

/** `can`: the service lets the signed-in user into the world. Nothing asks it yet. */
export const useWorld = create(() => ({ can: false }))

export function resetWorld(): void {
  useWorld.setState({ can: false })
}

/** Marks every way into the world. */
export const WORLD_FIRE = '#ff8a3d'
