import { create } from 'zustand'
import { getSocket, registerSocketHandlers } from '@/core/service/socket'
import { followSession } from '@/core/session/followSession'
import { colors } from '@/ui/theme'

const ANSWER_MS = 8000

/** `can`: the service lets the signed-in user into the world. */
export const useWorld = create(() => ({ can: false }))

export const resetWorld = (): void => useWorld.setState({ can: false })

/** Marks every way into the world. */
export const WORLD_FIRE = colors.worldFire

function ask(): void {
  const socket = getSocket()
  if (!socket?.connected) return
  socket.timeout(ANSWER_MS).emit('world:can', {}, (error, answer: { can?: unknown } | null) => {
    if (!error && socket === getSocket()) useWorld.setState({ can: Boolean(answer?.can) })
  })
}

registerSocketHandlers({ connect: ask })
followSession({ end: resetWorld })
ask()
