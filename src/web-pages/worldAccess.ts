import { create } from 'zustand'
import { followSession } from '@/core/followSession'
import { colors } from '@/ui/theme'

/** `can`: the service lets the signed-in user into the world. Nothing asks it yet. */
export const useWorld = create(() => ({ can: false }))

followSession({ end: () => useWorld.setState({ can: false }) })

/** Marks every way into the world. */
export const WORLD_FIRE = colors.worldFire
