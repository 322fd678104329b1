import { useState } from 'react'
import { pause } from '@/core/pause'
import { t } from '@/i18n/text'
import { useChannels } from '@/messaging/channels/channelsStore'
import { indexOfMessage } from '@/messaging/messages/messageListRules'
import { toast } from '@/ui/toast/toast'
import { useLatest } from '@/ui/useLatest'
import { useNewest } from '@/ui/useNewest'
import { findLoading } from './findLoading'

const LOAD_WAIT_MS = 10_000
/** A list shows new rows a moment after they have come. */
const SCROLL_TRIES = 12
const SCROLL_EVERY_MS = 60

const isLoading = (channelId: number) => useChannels.getState().loadingOlder[channelId] ?? false

/** Settles with the end of the load, or when it takes too long. */
function loadEnd(channelId: number): Promise<void> {
  return new Promise((resolve) => {
    const end = () => {
      unsubscribe()
      clearTimeout(timer)
      resolve()
    }
    const unsubscribe = useChannels.subscribe(() => !isLoading(channelId) && end())
    const timer = setTimeout(end, LOAD_WAIT_MS)
  })
}

/** Loads a page unless one that is already on its way brings the message. */
async function loadOlderWhenIdle(channelId: number, has: () => boolean): Promise<void> {
  if (isLoading(channelId)) await loadEnd(channelId)
  if (!has()) await useChannels.getState().loadOlder(channelId)
}

interface ChannelJump {
  jump: (messageId: number) => Promise<void>
  /** The message is still being loaded. */
  isLooking: boolean
}

/**
 * Shows a message of the channel in its place, loaded or not. Only the newest jump goes on. `scrollTo` tells
 * whether the message stands in the list.
 */
export function useChannelJump(channelId: number, scrollTo: (messageId: number) => boolean): ChannelJump {
  const askAnew = useNewest()
  const [isLooking, setLooking] = useState(false)
  const scrollNow = useLatest((messageId: number) => {
    const isThere = scrollTo(messageId)
    setLooking(!isThere)
    return isThere
  })

  const jump = useLatest(async (messageId: number): Promise<void> => {
    const still = askAnew()
    if (scrollNow(messageId)) return
    const has = () => indexOfMessage(useChannels.getState().messages[channelId] ?? [], messageId) >= 0
    const outcome = await findLoading({
      has,
      hasMore: () => useChannels.getState().hasOlder[channelId] ?? false,
      loadMore: () => loadOlderWhenIdle(channelId, has),
      still,
    })
    for (let tries = 0; outcome === 'found' && tries < SCROLL_TRIES; tries += 1) {
      await pause(SCROLL_EVERY_MS)
      if (!still() || scrollNow(messageId)) return
    }
    if (outcome === 'left') return
    setLooking(false)
    toast(t('channel.jumpNotFound'))
  })
  return { jump, isLooking }
}
