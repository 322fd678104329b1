import { useCallback } from 'react'
import { api } from '@/core/service/api'
import { MOD_ERRORS } from '@/i18n/codeTexts'
import { t } from '@/i18n/text'
import { useChannels } from '@/messaging/channels/channelsStore'
import { canIn, P } from '@/messaging/channels/permissionRules'
import { canPinMessage } from '@/messaging/channels/pinRules'
import { applyPin } from '@/messaging/channels/pins'
import type { Message } from '@/messaging/messages/records'
import { menuIcon } from '@/ui/popover/menuIcon'
import type { PopoverItem } from '@/ui/popover/popoverTypes'
import { tellOutcome } from '@/ui/toast/tellOutcome'
import { toast } from '@/ui/toast/toast'

/** Whether the user may pin in a channel; false until it is known. */
export const useMayPin = (serverId: number, channelId: number): boolean =>
  useChannels(({ details }) => {
    const detail = details[serverId]
    const channel = detail?.channels.find(({ id }) => id === channelId)
    return channel !== undefined && canIn(detail, channel, P.MANAGE_MESSAGES)
  })

/** True when it was done. */
export async function setPinned(channelId: number, messageId: number, pinned: boolean): Promise<boolean> {
  const isDone = await tellOutcome(api.channelPin(channelId, messageId, pinned), {
    failed: t('pins.failed'),
    failedIcon: '⚠️',
    codes: MOD_ERRORS,
  })
  if (isDone) applyPin(channelId, messageId, pinned)
  return isDone
}

/** The row of a message's menu that pins it, for those who may. */
export function usePinItems(serverId: number, channelId: number): (message: Message) => PopoverItem[] {
  const mayPin = useMayPin(serverId, channelId)
  return useCallback(
    (message) => {
      if (!mayPin || !canPinMessage(message)) return []
      const isPinned = Boolean(message.pinned)
      const press = async () => {
        const isDone = await setPinned(channelId, message.id, !isPinned)
        if (isDone) toast(t(isPinned ? 'pins.unpinned' : 'pins.pinnedDone'), '📌')
      }
      return [
        {
          key: 'pin',
          label: t(isPinned ? 'pins.unpin' : 'pins.pin'),
          icon: menuIcon(isPinned ? 'pin-off' : 'pin'),
          onPress: () => void press(),
        },
      ]
    },
    [mayPin, channelId],
  )
}
