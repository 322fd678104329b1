import { router } from 'expo-router'
import { create } from 'zustand'
import { followSession } from '@/core/session/followSession'

/** 'channels' are the servers. */
export type HomeTab = 'dm' | 'channels'

/** Which pane the home screen shows. */
export const useHomeTab = create<{ tab: HomeTab }>(() => ({ tab: 'dm' }))

export function setHomeTab(tab: HomeTab): void {
  if (useHomeTab.getState().tab !== tab) useHomeTab.setState({ tab })
}

/** Closes every screen above the home screen. */
export function goHome(tab: HomeTab): void {
  setHomeTab(tab)
  router.dismissTo('/')
}

followSession({ end: () => setHomeTab('dm') })
