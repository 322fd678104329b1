import { create } from 'zustand'
import type { Track } from './trackRules'

interface Player {
  track: Track | null
  playing: boolean
  toggle(): void
  stop(): void
}

export const usePlayer = create<Player>()(() => ({
  track: null,
  playing: false,
  toggle: () => {},
  stop: () => {},
}))
