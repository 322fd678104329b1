import * as LK from 'livekit-client'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { markStreamWatched, useVideoFrames } from '@/calls/video/videoFrames'
import type { AppSocket } from '@/core/service/socket'
import type { LiveKitClient } from '@/platform/calls/livekitTypes'
import { useCallPrefs } from '../callPrefs'
import { setLkVideoWanted, syncLkWatched } from '../liveEngines'
import { LkEngine } from './lkEngine'
import { lkFlag } from './lkFlag'

const [ME, SARA] = [1, 2]
const { RoomEvent, DisconnectReason, TrackEvent } = LK

vi.mock('@/platform/calls/livekit', () => ({ hasLiveKit: () => true }))
vi.mock('@/platform/calls/streamUrls', () => ({ streamUrl: (stream: { id: string }) => stream.id }))

/** A local track that tells what it was when it was published. */
function localTrack() {
  const events = new EventTarget()
  const track = {
    isMuted: false,
    isStopped: false,
    /** Another app holds it, or it is unplugged. */
    isGone: false,
    mediaStream: { id: 'own' },
    mediaStreamTrack: {},
    on: (event: string, listener: () => void) => events.addEventListener(event, listener),
    tell: (event: string) => events.dispatchEvent(new Event(event)),
    async mute() {
      track.isMuted = true
      track.tell(TrackEvent.Muted)
    },
    unmute: async () => {
      await track.restartTrack()
      track.isMuted = false
    },
    async restartTrack() {
      if (track.isGone) throw new Error('in use')
      track.mediaStream = { id: 'own anew' }
      track.mediaStreamTrack = {}
      track.tell(TrackEvent.Restarted)
    },
    stop: () => void (track.isStopped = true),
  }
  return track
}

class FakeRoom {
  static last: FakeRoom
  static door = Promise.resolve()
  handlers = new Map<string, (...args: unknown[]) => void>()
  remoteParticipants = new Map<string, object>()
  published: { name: string; isMuted: boolean }[] = []
  tracks: ReturnType<typeof localTrack>[] = []
  publishingAnew = Promise.resolve()
  connect = () => FakeRoom.door
  disconnect = async () => {}
  localParticipant = {
    createTracks: async () => {
      const track = localTrack()
      this.tracks.push(track)
      return [track]
    },
    createScreenTracks: async () => this.localParticipant.createTracks(),
    publishTrack: async (track: { isMuted: boolean }, { name }: { name: string }) =>
      this.published.push({ name, isMuted: track.isMuted }),
    unpublishTrack: async () => {},
    /** Ends it: a screen is published without a name. */
    setScreenShareEnabled: async () => {
      await this.publishingAnew
      this.published = this.published.filter(({ name }) => name)
    },
  }
  constructor() {
    FakeRoom.last = this
  }
  on(event: string, handler: (...args: unknown[]) => void) {
    this.handlers.set(event, handler)
  }
  off(event: string) {
    this.handlers.delete(event)
  }
  tell(event: string, ...args: unknown[]) {
    this.handlers.get(event)?.(...args)
  }
  /** Sara publishes something; gives what becomes of it. */
  publish(sid: string, fields: object) {
    const participant = { identity: `${SARA}.seat`, ...tracksOf() }
    const publication = {
      trackSid: sid,
      isDesired: false,
      dimensions: { width: 640, height: 480 },
      setSubscribed: (on: boolean) => void (publication.isDesired = on),
      quality: null as number | null,
      emitted: 0,
      setVideoQuality: (quality: number) => void (publication.quality = quality),
      track: {
        sid,
        mediaStream: { id: sid },
        getRTCStatsReport: async () => new Map([['in', { jitterBufferEmittedCount: publication.emitted }]]),
        gain: null as number | null,
        setVolume,
      },
      ...fields,
    }
    function setVolume(gain: number) {
      publication.track.gain = gain
    }
    const known = (this.remoteParticipants.get('sara') as typeof participant) ?? participant
    known.trackPublications.set(sid, publication)
    if ('kind' in fields && fields.kind === 'video') known.videoTrackPublications.set(sid, publication)
    this.remoteParticipants.set('sara', known)
    this.tell(RoomEvent.TrackPublished, publication, known)
    return publication
  }
  arrive(publication: { track: object }) {
    const track = { ...publication.track, kind: (publication as { kind?: string }).kind }
    Object.assign(publication, { track })
    this.tell(RoomEvent.TrackSubscribed, track, publication, this.remoteParticipants.get('sara'))
  }
}
const tracksOf = () => ({
  trackPublications: new Map<string, object>(),
  videoTrackPublications: new Map<string, object>(),
})

const client = {
  LK: { ...LK, Room: FakeRoom },
  registerGlobals() {},
  roomOptions: {},
  play() {},
  silence() {},
  release: (picture: object) => released.push(picture),
} as unknown as LiveKitClient

let sent: [event: string, payload: { why?: string }][]
let failed: string[]
let seatsGone: number
let lines: boolean[]
let missing: number[]
/** Of whom it was told last: they had never been heard. */
let isNew: boolean | undefined
let errors: string[]
/** What the phone holds no more. */
let released: object[]
let engine: LkEngine

function newEngine(muted = false) {
  const socket = {
    connected: true,
    emit: (...event: [string, object]) => sent.push(event),
  } as unknown as AppSocket
  const start = { muted, deafened: false }
  return new LkEngine(
    { socket, scope: 'conv', id: 7, seat: 's', node: 'n', g: 1 },
    {
      onFailed: (why) => failed.push(why),
      onSeatGone: () => (seatsGone += 1),
      onLine(isAway, isNewLine) {
        lines.push(isAway)
        if (isAway) isNew = isNewLine
      },
      onMissing(userIds, isNewHere) {
        missing = userIds
        if (userIds.length) isNew = isNewHere?.(SARA)
      },
      onError: (message) => void errors.push(message),
    },
    { myId: ME, path: '/rtc', token: 't', start, others: () => [SARA], load: async () => client },
  )
}

beforeEach(() => {
  vi.useFakeTimers()
  localStorage.clear()
  sent = []
  failed = []
  seatsGone = 0
  lines = []
  missing = []
  errors = []
  released = []
  setLkVideoWanted(true)
  FakeRoom.door = Promise.resolve()
  engine = newEngine()
})
afterEach(() => engine.stop())

const reports = () => sent.filter(([event]) => event === 'voice:unreachable').map(([, { why }]) => why)

it('publishes the microphone of a muted user muted, and closes it when the call ends', async () => {
  engine = newEngine(true)
  await engine.start()
  const room = FakeRoom.last
  expect(room.published).toEqual([{ name: 'mic', isMuted: true }])
  engine.setMuted(false)
  await vi.advanceTimersByTimeAsync(0)
  expect(room.tracks[0]?.isMuted).toBe(false)
  engine.stop()
  expect(room.tracks[0]?.isStopped).toBe(true)
})

it('gives up a room that it cannot enter in time, and lets LiveKit rest', async () => {
  FakeRoom.door = new Promise(() => {})
  const starting = engine.start()
  await vi.advanceTimersByTimeAsync(0)
  engine.tick(Date.now() + 5999)
  expect(failed).toEqual([])
  engine.tick(Date.now() + 6000)
  await expect(starting).rejects.toThrow('lk-connect')
  expect([failed, reports(), lkFlag()]).toEqual([['lk-connect'], ['lk-connect'], 0])
})

it('waits for a lost room for a while, and tells that nobody hears the user', async () => {
  await engine.start()
  FakeRoom.last.tell(RoomEvent.Reconnecting)
  engine.tick(Date.now() + 7999)
  FakeRoom.last.tell(RoomEvent.Reconnected)
  engine.tick(Date.now() + 20_000)
  expect([failed, lines, isNew]).toEqual([[], [true, false], false])
  FakeRoom.last.tell(RoomEvent.Reconnecting)
  engine.tick(Date.now() + 8000)
  expect([failed, reports()]).toEqual([['lk-lost'], ['lk-lost']])
})

it('tells of a room that is entered late, and of people of whom nothing comes there', async () => {
  let open = () => {}
  FakeRoom.door = new Promise((resolve) => (open = resolve))
  const starting = engine.start()
  await vi.advanceTimersByTimeAsync(0)
  const tick = (ms: number) => engine.tick(Date.now() + ms)
  tick(900)
  expect(lines).toEqual([])
  tick(1000)
  open()
  await starting
  expect([lines, missing, isNew]).toEqual([[true, false], [], true])
  isNew = undefined
  tick(2000)
  expect(missing).toEqual([])
  tick(3000)
  expect([missing, isNew]).toEqual([[SARA], true])
  FakeRoom.last.publish('mic', { kind: 'audio', source: 'microphone' })
  tick(4000)
  expect(missing).toEqual([])
  Object.assign(FakeRoom.last.remoteParticipants.get('sara')!, { connectionQuality: 'lost' })
  tick(5000)
  tick(6000)
  expect([missing, isNew]).toEqual([[SARA], false])
})

it('tells of a microphone that is gone, also when it went while the user was muted', async () => {
  await engine.start()
  const [microphone] = FakeRoom.last.tracks
  engine.setMuted(true)
  engine.setMuted(false)
  await vi.advanceTimersByTimeAsync(0)
  expect(errors).toEqual([])
  engine.setMuted(true)
  microphone!.isGone = true
  microphone!.tell(TrackEvent.Ended)
  engine.setMuted(false)
  await vi.advanceTimersByTimeAsync(0)
  expect(errors).toHaveLength(1)
  await microphone!.mute()
  expect(errors).toHaveLength(2)
})

it('blames nobody for a room that closes behind a call that has moved on', async () => {
  await engine.start()
  engine.retire()
  FakeRoom.last.tell(RoomEvent.Disconnected)
  expect([engine.isOver, reports()]).toEqual([true, []])
})

it('holds a voice for heard only once it has sounded', async () => {
  await engine.start()
  const voice = FakeRoom.last.publish('mic', { kind: 'audio', source: 'microphone' })
  FakeRoom.last.arrive(voice)
  expect(await engine.heard()).toEqual([])
  voice.emitted = 960
  expect(await engine.heard()).toEqual([SARA])
})

it('blames nobody when the server has ended the seat', async () => {
  await engine.start()
  FakeRoom.last.tell(RoomEvent.Disconnected, DisconnectReason.ROOM_DELETED)
  expect([seatsGone, failed, reports()]).toEqual([1, [], []])
})

it('fetches only what would be heard, as loud as the user likes it', async () => {
  await engine.start()
  const room = FakeRoom.last
  const voice = room.publish('mic', { kind: 'audio', source: 'microphone' })
  const shared = room.publish('tab', { kind: 'audio', source: 'screen_share_audio' })
  expect([voice.isDesired, shared.isDesired]).toEqual([true, false])
  room.arrive(voice)
  useCallPrefs.getState().setVolume(SARA, 0)
  engine.setPeerVolume()
  expect(voice.isDesired).toBe(false)
  useCallPrefs.getState().setVolume(SARA, 150)
  engine.setPeerVolume()
  expect([voice.isDesired, voice.track.gain]).toEqual([true, 1.5])
  engine.setDeafened(true)
  expect(voice.isDesired).toBe(false)
})

it('silences a deafened call also while its room is away', async () => {
  await engine.start()
  const room = FakeRoom.last
  const voice = room.publish('mic', { kind: 'audio', source: 'microphone' })
  room.arrive(voice)
  room.tell(RoomEvent.SignalReconnecting)
  engine.setDeafened(true)
  expect(voice.track.gain).toBe(0)
})

it('shows the camera again when a shared screen ends, and fetches finer pictures of few', async () => {
  await engine.start()
  const room = FakeRoom.last
  const camera = room.publish('cam', { kind: 'video', source: 'camera' })
  const screen = room.publish('screen', { kind: 'video', source: 'screen_share' })
  expect([camera.isDesired, screen.isDesired]).toEqual([true, false])
  expect(useVideoFrames.getState().lkSharers).toEqual([SARA])
  markStreamWatched('conv:7', SARA, true)
  syncLkWatched()
  expect(screen.isDesired).toBe(true)
  for (const publication of [camera, screen]) room.arrive(publication)
  expect(useVideoFrames.getState()).toMatchObject({
    frames: { [SARA]: 'lk:screen' },
    sizes: { [SARA]: { screen: true } },
  })
  expect(camera.quality).toBe(LK.VideoQuality.MEDIUM)
  // The camera rests while its owner's app is away.
  const rest = (publication: object, isMuted: boolean) => {
    Object.assign(publication, { isMuted })
    room.tell(isMuted ? RoomEvent.TrackMuted : RoomEvent.TrackUnmuted, publication)
    return useVideoFrames.getState().frames
  }
  expect([rest(camera, true), rest(camera, false)]).toEqual(Array(2).fill({ [SARA]: 'lk:screen' }))
  room.tell(RoomEvent.TrackUnsubscribed, screen.track, screen)
  expect(useVideoFrames.getState().frames).toEqual({ [SARA]: 'lk:cam' })
  expect([rest(camera, true), rest(camera, false)]).toEqual([{}, { [SARA]: 'lk:cam' }])
  expect(camera.quality).toBe(LK.VideoQuality.HIGH)
  setLkVideoWanted(false)
  expect(camera.isDesired).toBe(false)
  engine.stop()
  expect(useVideoFrames.getState()).toMatchObject({ frames: {}, lkSharers: [] })
})

it('leaves no camera open that was asked for as the call ended', async () => {
  const entering = engine.start()
  const turningOn = engine.pictures.setCamera(true, 'front')
  await entering
  engine.stop()
  await expect(turningOn).rejects.toThrow()
  expect(FakeRoom.last.tracks.every(({ isStopped }) => isStopped)).toBe(true)
  expect(useVideoFrames.getState().selfStream).toBeNull()
})

it('lets go of a screen that is picked after the call has ended', async () => {
  await engine.start()
  const room = FakeRoom.last
  const sharing = engine.pictures.setScreenShare(true)
  engine.stop()
  await expect(sharing).rejects.toThrow('stopped')
  expect(room.tracks.every(({ isStopped }) => isStopped)).toBe(true)
  expect(room.published.map(({ name }) => name)).toEqual(['mic'])
})

it('goes on sharing the screen over a new connection, and lets go of it when the phone ends it', async () => {
  const onShareEnded = vi.fn()
  await engine.start()
  engine.pictures.onShareEnded = onShareEnded
  await engine.pictures.setScreenShare(true)
  const screen = FakeRoom.last.tracks.at(-1)!
  const unpublish = () => FakeRoom.last.tell(RoomEvent.LocalTrackUnpublished, { source: 'screen_share' })
  unpublish()
  expect(onShareEnded).not.toHaveBeenCalled()
  screen.stop()
  unpublish()
  expect(onShareEnded).toHaveBeenCalledOnce()
  await vi.waitFor(() => expect(released).toEqual([screen.mediaStreamTrack]))
})

it('stops sharing the screen though a new connection is just publishing it anew', async () => {
  await engine.start()
  await engine.pictures.setScreenShare(true)
  const room = FakeRoom.last
  const [screen] = room.published.splice(1)
  room.publishingAnew = Promise.resolve().then(() => void room.published.push(screen!))
  await engine.pictures.setScreenShare(false)
  expect(room.published.map(({ name }) => name)).toEqual(['mic'])
  expect(released).toEqual([room.tracks.at(-1)!.mediaStreamTrack])
})

it('shows the own camera again after a pause', async () => {
  await engine.start()
  await engine.pictures.setCamera(true, 'front')
  for (const paused of [true, false]) await engine.pictures.pauseCamera(paused)
  expect(useVideoFrames.getState().selfStream).toEqual({ url: 'own anew', mirror: true })
})

it.each([
  ['was unplugged', async (camera) => (camera.tell(TrackEvent.Ended), camera.mute())],
  ['another app holds after a pause', () => engine.pictures.pauseCamera(false)],
  ['does not come back from a flip', () => engine.pictures.flipCamera().catch(() => {})],
] satisfies [string, (camera: ReturnType<typeof localTrack>) => Promise<unknown>][])(
  'turns a camera off that %s',
  async (_what, lose) => {
    const onCameraLost = vi.fn()
    await engine.start()
    engine.pictures.onCameraLost = onCameraLost
    await engine.pictures.setCamera(true, 'front')
    for (const paused of [true, false]) await engine.pictures.pauseCamera(paused)
    const camera = FakeRoom.last.tracks.at(-1)!
    expect(onCameraLost).not.toHaveBeenCalled()
    camera.isGone = true
    await lose(camera)
    expect(onCameraLost).toHaveBeenCalledOnce()
    expect(camera.isStopped).toBe(true)
    expect(useVideoFrames.getState().selfStream).toBeNull()
  },
)

it('closes a camera that could not be published', async () => {
  await engine.start()
  const room = FakeRoom.last
  room.localParticipant.publishTrack = () => Promise.reject(new Error('no answer'))
  await expect(engine.pictures.setCamera(true, 'front')).rejects.toThrow('no answer')
  expect(room.tracks.at(-1)?.isStopped).toBe(true)
})
