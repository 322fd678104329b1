import { create } from 'zustand'
import { t } from '@/i18n/text'

export const TOAST_MS = 2600
const SHORTEST_MS = 400

interface ToastState {
  /** null or '' when there is no toast. */
  message: string | null
  icon: string | null
  /** Identifies the current toast: the same text shown twice is two toasts. */
  seq: number
  duration: number
  /** Epoch ms. */
  at: number
  show(message: string | null, icon?: string | null, duration?: number): void
  hide(): void
}

/** The one slot for notices: a new toast takes the place of the old one. */
export const useToast = create<ToastState>()((set) => ({
  message: null,
  icon: null,
  seq: 0,
  duration: TOAST_MS,
  at: 0,
  show: (message, icon = null, duration = TOAST_MS) =>
    set((state) => ({ message, icon, seq: state.seq + 1, duration, at: Date.now() })),
  hide: () => set({ message: null }),
}))

export function toast(message: string | null, icon?: string | null, duration?: number): void {
  useToast.getState().show(message, icon, duration)
}

export function comingSoon(): void {
  toast(t('toast.comingSoon'), '🚧', 1800)
}

/** A clock that was set back counts as time run out, or the toast would stay for as long as the step. */
export function toastTimeLeft(shown: { at: number; duration: number }, now: number): number {
  if (now < shown.at) return SHORTEST_MS
  return Math.max(SHORTEST_MS, shown.at + shown.duration - now)
}
