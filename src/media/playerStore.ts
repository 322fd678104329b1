import { create } from 'zustand'
import { useCall } from '@/calls/callStore'
import { afterBoot } from '@/core/bootGate'
import { getPrefs, setPrefs } from '@/core/prefs'
import { absoluteUrl } from '@/core/service/serviceAddress'
import { t } from '@/i18n/text'
import { useChannels } from '@/messaging/channels/channelsStore'
import { serverOfChannel } from '@/messaging/channels/heldServerRules'
import { useChat } from '@/messaging/chats/chatStore'
import type { Message } from '@/messaging/messages/records'
import { monotonicNow } from '@/platform/device/monotonic'
import { askForNotices, createSoundPlayer, musicMode } from '@/platform/media/soundPlayer'
import type { SoundPlayer, SoundStatus } from '@/platform/types'
import { toast } from '@/ui/toast/toast'
import { useVoicePlayed } from './heardVoiceNotes'
import { createLockScreen } from './lockScreen'
import { liveQueue, placeOf, queueAround } from './playerQueue'
import { watchForPlayer } from './playerWatch'
import { afterEnded, prevAction, stepIndex } from './queueRules'
import { useAudioMeta } from './tags/audioMeta'
import { type AudioKind, nextRate, originOf, type Track, trackFromMessage, trackKey } from './trackRules'

/** A new sound reports that it stands still before it begins. */
const FRESH_MS = 600
/** Resumed this near to its end, a track begins anew. */
const AT_END_SEC = 0.25
const END_GAP_SEC = 0.1

const EMPTY = {
  track: null as Track | null,
  /** As it stood when the track was loaded. */
  queue: [] as Track[],
  playing: false,
  /** In seconds. */
  position: 0,
  /** In seconds; 0 until it is known. */
  duration: 0,
  sheetOpen: false,
  /** For a track from a channel. */
  originServer: null as number | null,
}

interface PlayerActions {
  /** Plays the message, or pauses and resumes it when it is the track already. */
  playMessage(message: Message): void
  toggle(): void
  play(): void
  pause(): void
  next(): void
  prev(): void
  seek(seconds: number): void
  cycleRate(): void
  stop(): void
  openSheet(): void
  closeSheet(): void
}

type Player = typeof EMPTY & { rate: number; rates: Record<AudioKind, number> } & PlayerActions

/** The one player of the app, for voice notes and music from all chats. */
export const usePlayer = create<Player>()((set, get) => {
  let player: SoundPlayer | null = null
  /** Whether the user wants sound, while a wait or the network still keeps it away. */
  let wanted = false
  let loads = 0
  let isLoading = false
  let loadedAt = 0
  let noticesAsked = false

  const queueNow = () => liveQueue(get().track, get().queue)

  function halt(): void {
    wanted = false
    try {
      player?.pause()
    } catch {
      // What cannot be paused does not play.
    }
  }

  async function setMusicMode(): Promise<void> {
    // A call has its own.
    if (!useCall.getState().call) await musicMode().catch(() => {})
  }

  function markHeard({ origin, messageId }: Track): void {
    const place = placeOf(origin)
    if (place?.kind === 'conv') useChat.getState().markVoicePlayed(place.id, messageId)
    if (place?.kind === 'ch') useVoicePlayed.getState().mark(messageId)
  }

  function askForNoticesOnce(): void {
    if (noticesAsked) return
    noticesAsked = true
    afterBoot(() => void askForNotices().catch(() => {}))
  }

  function fail(): void {
    toast(t('player.playFailed'))
    get().stop()
  }

  async function load(track: Track, queue: Track[]): Promise<void> {
    loads += 1
    const load = loads
    halt()
    wanted = true
    isLoading = true
    const { durations, tags, request } = useAudioMeta.getState()
    const rate = track.kind === 'voice' ? getPrefs().voiceRate : get().rates.music
    const duration = durations[track.url] || tags[track.url]?.durationSec || 0
    set({ track, queue, playing: true, position: 0, rate, duration })
    await setMusicMode()
    if (load !== loads) return
    loadedAt = monotonicNow()
    isLoading = false
    try {
      player ??= createSoundPlayer(onStatus)
      player.load(track.url)
      player.setRate(rate)
      if (wanted) player.play()
    } catch {
      fail()
      return
    }
    lockScreen.sync(track)
    if (track.kind === 'voice') markHeard(track)
    else askForNoticesOnce()
    request(track.url, track.fileName, track.fileSize)
  }

  function onStatus({ playing, buffering, finished, failed, ...status }: SoundStatus): void {
    const { track, duration: known } = get()
    // After a phone call Android plays on what it had paused, though the user may have closed it since.
    if (!track && playing) halt()
    if (!track || isLoading) return
    const isFresh = monotonicNow() - loadedAt < FRESH_MS
    if (failed) return fail()
    if (finished) {
      const queue = queueNow()
      const next = afterEnded(queue, track.key)
      if (next) void load(next, queue)
      else get().stop()
      return
    }
    if (!playing && !buffering) {
      if (isFresh) return
      wanted = false
    }
    // Begun on the lock screen or a headset, it would end as the user leaves the app.
    if (playing) void setMusicMode()
    if (status.duration > 0 && (playing || !isFresh)) {
      useAudioMeta.getState().setDuration(track.url, status.duration)
    }
    const duration = status.duration > 0 ? status.duration : known
    set({
      playing: playing || (wanted && buffering),
      position: Math.max(0, Math.min(status.position, duration || Infinity)),
      duration,
    })
  }

  async function resume(): Promise<void> {
    const { track } = get()
    if (!track || !player) return
    wanted = true
    set({ playing: true })
    await setMusicMode()
    const { position, duration, track: now } = get()
    if (now?.key !== track.key || !wanted) return
    if (duration > 0 && position >= duration - AT_END_SEC) void player.seek(0).catch(() => {})
    try {
      player.play()
    } catch {
      fail()
      return
    }
    lockScreen.sync(now)
  }

  const lockScreen = createLockScreen({ player: () => player, queue: queueNow })

  watchForPlayer({
    track: () => get().track,
    onCall() {
      get().pause()
      lockScreen.clear()
      set({ sheetOpen: false })
    },
    onLeave: () => get().stop(),
    onNews(track) {
      if (lockScreen.isShown()) lockScreen.sync(track)
    },
    onCommand: (command) => get()[command === 'previous' ? 'prev' : command](),
  })

  return {
    ...EMPTY,
    rate: 1,
    rates: { voice: 1, music: 1 },

    playMessage(message) {
      const { track: old, originServer, toggle } = get()
      const origin = originOf(message)
      if (old?.key === trackKey(origin, message.id)) return toggle()
      const track = trackFromMessage(message, absoluteUrl, origin)
      if (!track) return
      const place = placeOf(origin)
      const server = place?.kind === 'ch' ? serverOfChannel(useChannels.getState().details, place.id) : null
      const kept = place?.kind === 'ch' && old?.origin === origin ? originServer : null
      set({ originServer: server ?? kept })
      void load(track, queueAround(track))
    },

    toggle: () => (get().playing ? get().pause() : get().play()),
    play: () => void resume(),
    pause() {
      if (!get().track) return
      halt()
      set({ playing: false })
    },

    next() {
      const { track } = get()
      const queue = queueNow()
      const next = track && queue[stepIndex(queue, track.key, 1)]
      if (next) void load(next, queue)
    },

    prev() {
      const { track, position, seek } = get()
      if (!track) return
      const queue = queueNow()
      const action = prevAction(queue, track.key, position)
      const previous = action.kind === 'track' && queue[action.index]
      if (previous) void load(previous, queue)
      else seek(0)
    },

    seek(seconds) {
      const { track, duration } = get()
      if (!track || !player) return
      const end = duration > 0 ? Math.max(0, duration - END_GAP_SEC) : Infinity
      const position = Math.min(end, Math.max(0, seconds))
      set({ position })
      void player.seek(position).catch(() => {})
    },

    cycleRate() {
      const { track, rate: old, rates } = get()
      if (!track) return
      const rate = nextRate(old)
      set({ rate, rates: { ...rates, [track.kind]: rate } })
      if (track.kind === 'voice') setPrefs({ voiceRate: rate })
      try {
        player?.setRate(rate)
      } catch {
        // The next track takes it.
      }
    },

    stop() {
      loads += 1
      isLoading = false
      halt()
      lockScreen.clear()
      set(EMPTY)
    },

    openSheet: () => get().track && set({ sheetOpen: true }),
    closeSheet: () => set({ sheetOpen: false }),
  }
})
