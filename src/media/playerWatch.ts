/*
 * Compares each new state of the call, chat, channel, tag and language stores with the one before,
 * and turns the changes that matter to playback into callbacks. Native media commands arrive
 * through the same set of callbacks. The current track is asked for anew at each event, so a
 * listener does not act on an old one. The subscriptions are not handed back, so a second call
 * would make the callbacks run twice.
 */
import { useCall } from '@/calls/callStore'
import { useLangStore } from '@/i18n/langState'
import { useChannels } from '@/messaging/channels/channelsStore'
import { useChat } from '@/messaging/chats/chatStore'
import { TavikMedia } from '@/platform/media/tavikMedia'
import { asMediaCommand, type MediaCommand } from './lockScreenRules'
import { placeOf } from './playerQueue'
import { useAudioMeta } from './tags/audioMeta'
import type { Track } from './trackRules'

interface Watcher {
  track: () => Track | null
  /** A call begins or rings. */
  onCall: () => void
  /** The user is no longer signed in. */
  onLeave: () => void
  /** What is shown of the track, or what follows it, may have changed. */
  onNews: (track: Track) => void
  onCommand: (command: MediaCommand) => void
}

/** Tells the player what happens elsewhere in the app. */
export function watchForPlayer({ track, onCall, onLeave, onNews, onCommand }: Watcher): void {
  useCall.subscribe((now, before) => {
    // Counts only the step from none to some, so updates within a running call stay silent.
    if ((now.call && !before.call) || (now.incoming && !before.incoming)) onCall()
  })

  const followList = (kind: 'conv' | 'ch') => (now: Lists, before: Lists) => {
    if (now.messages === before.messages) return
    const current = track()
    const place = current && placeOf(current.origin)
    if (!current || place?.kind !== kind) return
    // Lists are compared by reference, and only the one that the track came from counts.
    if (now.messages[place.id] !== before.messages[place.id]) onNews(current)
  }
  const followChat = followList('conv')
  useChat.subscribe((now, before) => {
    if (now.status !== 'signedIn' && before.status === 'signedIn') onLeave()
    followChat(now, before)
  })
  useChannels.subscribe(followList('ch'))

  useAudioMeta.subscribe((now, before) => {
    const current = track()
    if (current && now.tags[current.url] !== before.tags[current.url]) onNews(current)
  })
  useLangStore.subscribe((now, before) => {
    const current = track()
    if (current && now.lang !== before.lang) onNews(current)
  })

  TavikMedia?.addListener('onCommand', (payload) => {
    const command = asMediaCommand(payload?.command)
    // A command without a current track is dropped.
    if (command && track()) onCommand(command)
  })
}

interface Lists {
  messages: Record<number, readonly unknown[]>
}
