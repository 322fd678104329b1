// Loading these modules sets the app up, and their order is behaviour: handlers of one socket event
// run in the order in which they were registered.
import '@/calls/callStore'
import '@/messaging/chatStore'
import './updateChecks'
import './pushHost'
import '@/messaging/badges'
import '@/messaging/shopItems'
import '@/web-pages/worldAccess'
import '@/messaging/channelsStore'
import './sessionWatch'
import '@/messaging/messageAlerts'
import '@/messaging/pokes'
import '@/messaging/pins'
import '@/messaging/timeouts'
import '@/messaging/contactsStore'
import { useCall } from '@/calls/callStore'
import { orderFrameTimes } from '@/platform/frameTimes'
import { dropStrayClicks } from '@/platform/strayClicks'
import { setRootColor } from '@/platform/systemColor'
import { colors } from '@/ui/theme'
import { toast } from '@/ui/toast'
import { startAccountUpkeep } from './accountSwitching'
import { followOtherWindows } from './otherWindows'
import { startPush } from './pushHost'

setRootColor(colors.bgPrimary)
dropStrayClicks()
orderFrameTimes()
startPush()
startAccountUpkeep()
followOtherWindows()
useCall.subscribe(({ notice, clearNotice }, before) => {
  if (!notice || notice === before.notice) return
  toast(notice)
  clearNotice()
})
