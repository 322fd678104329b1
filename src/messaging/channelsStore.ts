import { create } from 'zustand'
import { noChannels, type ChannelsStore } from './channelsState'

// In the making: the actions follow; the types stand.
export const useChannels = create<ChannelsStore>()(() => ({ ...noChannels }) as ChannelsStore)

/** The servers tab is there for everybody who is signed in. */
export const canSeeChannels = (user: unknown): boolean => Boolean(user)
