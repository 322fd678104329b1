// Loading these modules sets the app up, and their order is behaviour: handlers of one socket event
// run in the order in which they were registered.
import '@/calls/video/callVideo'
import '@/messaging/chats/chatStore'
import '@/core/device/updateChecks'
import '@/push/pushHost'
import '@/messaging/people/userTags'
import '@/messaging/people/shopItems'
import '@/web-pages/worldAccess'
import '@/messaging/channels/channelsStore'
import '@/accounts/sessionWatch'
import '@/alerts/messageAlerts'
import '@/messaging/people/pokes'
import '@/messaging/channels/pins'
import '@/messaging/channels/timeouts'
import '@/messaging/people/contactsStore'
import '@/bots/botsStore'
import '@/bots/botCalls'
import '@/chat/files/sendChosen'
import '@/chat/files/sendVoiceNote'
import { startAccountUpkeep } from '@/accounts/accountSwitching'
import { followOtherWindows } from '@/accounts/otherWindows'
import { isInCall, useCall } from '@/calls/callStore'
import { hasUploads } from '@/chat/files/uploadsUnderWay'
import { orderFrameTimes } from '@/platform/device/frameTimes'
import { pressByKeys } from '@/platform/keyboard/pressKeys'
import { askBeforeLeaving } from '@/platform/screen/leaving'
import { dropStrayClicks } from '@/platform/screen/strayClicks'
import { setRootColor } from '@/platform/screen/systemColor'
import { startPush } from '@/push/pushHost'
import { colors } from '@/ui/theme'
import { toast } from '@/ui/toast/toast'
import { watchContactsIntro } from './contactsIntro'

setRootColor(colors.bgPrimary)
dropStrayClicks()
pressByKeys()
orderFrameTimes()
startPush()
askBeforeLeaving(() => isInCall(useCall.getState()) || hasUploads())
startAccountUpkeep()
followOtherWindows()
watchContactsIntro()
useCall.subscribe(({ notice, clearNotice }, before) => {
  if (!notice || notice === before.notice) return
  toast(notice)
  clearNotice()
})
