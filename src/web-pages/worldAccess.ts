import { create } from 'zustand'
import { askService } from '@/core/service/askService'
import { registerSocketHandlers } from '@/core/service/socket'
import { followSession } from '@/core/session/followSession'
import { colors } from '@/ui/theme'

const ANSWER_MS = 8000

/** `can`: the service lets the signed-in user into the world. */
export const useWorld = create(() => ({ can: false }))

export const resetWorld = (): void => useWorld.setState({ can: false })

/** Marks every way into the world. */
export const WORLD_FIRE = colors.worldFire

async function ask(): Promise<void> {
  const answer = await askService('world:can', {}, ANSWER_MS)
  if (!('error' in answer)) useWorld.setState({ can: Boolean(answer.can) })
}

registerSocketHandlers({ connect: () => void ask() })
followSession({ end: resetWorld })
void ask()
