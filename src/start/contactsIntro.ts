import { router } from 'expo-router'
import { hasCall, useCall } from '@/calls/callStore'
import { afterBoot } from '@/core/bootGate'
import { gateOf } from '@/core/session/accountGate'
import type { ChatState } from '@/messaging/chats/chatState'
import { useChat } from '@/messaging/chats/chatStore'
import { readIntro } from '@/messaging/people/contactsFile'
import { shouldOfferIntro } from '@/messaging/people/contactsIntroRules'
import { useContacts } from '@/messaging/people/contactsStore'
import { openedFromNotification } from '@/push/pushLaunch'

const OFFER_MS = 1200

/** Who may be offered the introduction; 0 for nobody. */
function introAccount({ status, user }: ChatState): number {
  return status === 'signedIn' && user && gateOf(user) === null ? user.id : 0
}

let offers = 0

async function offer(userId: number, number: number): Promise<void> {
  const isStale = () => number !== offers || introAccount(useChat.getState()) !== userId
  if (isStale() || readIntro(userId)) return
  if (!useContacts.getState().loaded)
    await useContacts
      .getState()
      .load()
      .catch(() => {})
  if (isStale()) return
  const { available, loaded } = useContacts.getState()
  const wanted = shouldOfferIntro(userId, {
    seen: readIntro(userId) !== null,
    gate: false,
    inCall: hasCall(useCall.getState()),
    appFromNotification: openedFromNotification(),
    available: available && loaded,
  })
  if (wanted) router.push('/contacts-intro')
}

/** Offers each newly signed-in account once to find its friends, when the user has seen the app. */
export function watchContactsIntro(): void {
  useChat.subscribe((now, before) => {
    const userId = introAccount(now)
    if (userId === introAccount(before)) return
    offers += 1
    const number = offers
    if (userId) afterBoot(() => setTimeout(() => void offer(userId, number), OFFER_MS))
  })
}
