import { create } from 'zustand'
import type { Presence, User } from '@/core/protocol'

/** A held account as the account screens show it. */
export interface AccountSummary {
  id: number
  username: string
  displayName: string
  avatar: string | null
  status: Presence
}

/** Where the session stands; the cover goes once that has changed and a screen shows it. */
export interface CoverPoint {
  status: 'booting' | 'signedIn' | 'signedOut' | 'switching'
  userId: number | null
}

export interface SwitchCover {
  /** null while an account is being added. */
  to: AccountSummary | null
  from: CoverPoint
  seq: number
}

interface Accounts {
  list: AccountSummary[]
  switchingTo: AccountSummary | null
  cover: SwitchCover | null
  /** The account that the sign-in screen leads back to. */
  returnTo: number | null
  /** The username that the sign-in screen starts with. */
  prefill: string | null
  /** The open question whether a running call may end. */
  ask: { kind: 'switch' | 'add'; id: number | null } | null
  sheetOpen: boolean
}

export const useAccounts = create<Accounts>()(() => ({
  list: [],
  switchingTo: null,
  cover: null,
  returnTo: null,
  prefill: null,
  ask: null,
  sheetOpen: false,
}))

export function summaryOf(user: User): AccountSummary {
  const { id, username, displayName, avatar, status } = user
  return { id, username, displayName, avatar: avatar ?? null, status }
}
