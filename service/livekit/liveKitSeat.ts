/*
 * Plays the server's side for one participant of a call: it answers the client's signals on a
 * socket and forwards its sound and pictures to the others. Signals enter through one handler,
 * which sets up a connection for what the participant publishes and another for what it subscribes
 * to. Packets from the first are copied into sinks that belong to the second connections of other
 * seats. The seats of a room share one set, through which they find each other's tracks and send
 * updates. Signals of a seat must be handled one after another, since negotiation steps build on
 * each other.
 */
import {
  DisconnectReason,
  JoinResponse,
  ParticipantInfo,
  ParticipantInfo_State,
  SignalRequest,
  SignalResponse,
  SignalTarget,
  TrackInfo,
} from '@livekit/protocol'
import {
  MediaStream,
  MediaStreamTrack,
  RTCPeerConnection,
  RTCRtpCodecParameters,
  type RTCRtpSender,
  useSdesMid as midExtension,
  useSdesRTPStreamId as ridExtension,
} from 'werift'
import type { WebSocket } from 'ws'

/**
 * Both connections of every seat use the same codecs, one for sound and one for pictures, so
 * packets can be passed on without being converted.
 */
const PEER = {
  codecs: {
    audio: [new RTCRtpCodecParameters({ mimeType: 'audio/opus', clockRate: 48_000, channels: 2 })],
    video: [
      new RTCRtpCodecParameters({
        mimeType: 'video/VP8',
        clockRate: 90_000,
        rtcpFeedback: [{ type: 'nack' }, { type: 'nack', parameter: 'pli' }],
      }),
    ],
  },
  // A camera that comes in several sizes tells them apart by it.
  headerExtensions: { audio: [midExtension()], video: [midExtension(), ridExtension()] },
  iceUseIpv4: true,
  iceUseIpv6: false,
  iceAdditionalHostAddresses: ['127.0.0.1'],
}
const KEY_FRAME_MS = 1000

/** Gives this side's description of the connection. */
async function describe(peer: RTCPeerConnection, kind: 'offer' | 'answer'): Promise<string | undefined> {
  // The STUN server is cleared between creating and setting the description, because setting it
  // starts the search for addresses. No trickle messages are sent from this side, so the client
  // learns the addresses from the text returned here.
  const description = kind === 'offer' ? await peer.createOffer() : await peer.createAnswer()
  // Left alone it asks a public server for the address of this machine.
  for (const { connection } of peer.iceTransports) connection.stunServer = undefined
  await peer.setLocalDescription(description)
  return peer.localDescription?.sdp
}

interface Published {
  /** The track's name in the publisher's offers. */
  cid: string
  /**
   * Changed in place when the track is muted, so the next update to the others carries the new
   * state.
   */
  info: TrackInfo
  /** What comes from the publisher; null until it flows. */
  source: MediaStreamTrack | null
  /** Asks the publisher for a whole picture. */
  askKeyFrame?: () => void
  /** Where it goes, by subscriber. */
  sinks: Set<MediaStreamTrack>
}

export type LiveKitRoom = Set<LiveKitSeat>

/**
 * Shared by seats, tracks and offers of all rooms, so a track's sid is unique across rooms: after
 * a first seat PA_1, its first track would be TR_2.
 */
let count = 0
const nextSid = (kind: string) => `${kind}_${(count += 1)}`
const kindOf = ({ type }: TrackInfo) => (type ? 'video' : 'audio')

/** One participant: what it publishes comes on one connection, what it subscribes to goes out on another. */
export class LiveKitSeat {
  private readonly sid = nextSid('PA')
  private readonly tracks = new Map<string, Published>()
  /**
   * Keyed by the sid of the other seat's track; both values are needed to undo the subscription.
   */
  private readonly subscribed = new Map<string, { track: MediaStreamTrack; sender: RTCRtpSender }>()
  private publisher: RTCPeerConnection | null = null
  private subscriber: RTCPeerConnection | null = null
  /**
   * True from the making of an offer until its answer is applied.
   */
  private isOffering = false
  /**
   * Set when subscriptions change during that time, so that one more offer follows the answer.
   */
  private mustOffer = false
  private readonly keyFrames = setInterval(() => this.askKeyFrames(), KEY_FRAME_MS)

  constructor(
    private readonly room: LiveKitRoom,
    private readonly socket: WebSocket,
    readonly identity: string,
  ) {
    // Nothing here waits, so no other seat's update can reach the client before its join message.
    // The newcomer gets the present seats in that message, and they hear of the newcomer
    // afterwards.
    room.add(this)
    this.send({
      case: 'join',
      value: new JoinResponse({
        room: { sid: 'RM_1', name: 'call' },
        participant: this.info(),
        otherParticipants: this.others().map((seat) => seat.info()),
        serverVersion: '1.9.0',
        serverInfo: { version: '1.9.0', protocol: 16 },
        subscriberPrimary: false,
        pingInterval: 10,
        pingTimeout: 30,
      }),
    })
    this.tell()
  }

  async handle(data: Buffer): Promise<void> {
    const { message } = SignalRequest.fromBinary(new Uint8Array(data))
    switch (message.case) {
      case 'offer': {
        const { sdp, id } = message.value
        // Tracks that ended are dropped before the offer is applied. The connection is made once
        // and kept for later offers, and the answer repeats the offer's id so that the client can
        // pair them.
        this.endMissing(sdp)
        this.publisher ??= this.receive()
        await this.publisher.setRemoteDescription({ type: 'offer', sdp })
        const answer = await describe(this.publisher, 'answer')
        this.send({ case: 'answer', value: { type: 'answer', sdp: answer, id } as never })
        break
      }
      case 'answer':
        await this.subscriber?.setRemoteDescription({ type: 'answer', sdp: message.value.sdp })
        this.isOffering = false
        if (this.mustOffer) await this.offer()
        break
      case 'trickle': {
        const { target, candidateInit } = message.value
        // The target is named from the client's view, as the two connections are here. A blank
        // candidate marks the end of the list and is skipped, and one that cannot be added does
        // not stop the handling.
        const peer = target === SignalTarget.PUBLISHER ? this.publisher : this.subscriber
        const candidate = JSON.parse(candidateInit) as { candidate?: string }
        if (candidate.candidate) await peer?.addIceCandidate(candidate as never).catch(() => {})
        break
      }
      case 'addTrack': {
        const { cid, type, name, source, muted, width, height } = message.value
        const mimeType = type ? 'video/VP8' : 'audio/opus'
        const info = new TrackInfo({ sid: nextSid('TR'), type, name, source, muted, mimeType, width, height })
        // Announced before its media flows: the source stays null until a track of the same kind
        // arrives on the connection. The client's cid goes back with the new sid so that it can
        // match the two.
        this.tracks.set(info.sid, { cid, info, source: null, sinks: new Set() })
        this.send({ case: 'trackPublished', value: { cid, track: info } as never })
        this.tell()
        break
      }
      case 'mute': {
        const published = this.tracks.get(message.value.sid)
        if (published) published.info.muted = message.value.muted
        this.tell()
        break
      }
      case 'subscription': {
        const { trackSids, participantTracks, subscribe } = message.value
        // A sid may be named in both lists; the set keeps it from being handled twice.
        const sids = new Set([...trackSids, ...participantTracks.flatMap((entry) => entry.trackSids)])
        // With three new sids the first sends an offer, the other two only note that another is
        // due, and the answer to the first brings one offer for both.
        for (const sid of sids) await this.subscribe(sid, subscribe)
        break
      }
      case 'pingReq': {
        const value = { lastPingTimestamp: message.value.timestamp, timestamp: BigInt(Date.now()) }
        this.send({ case: 'pongResp', value: value as never })
        break
      }
      case 'leave':
        this.leave()
    }
  }

  /** The server ends the seat, and says so. */
  remove(): void {
    const reason = DisconnectReason.PARTICIPANT_REMOVED
    // Sent before leaving, with no reconnecting, so that the client learns the reason before its
    // connections close.
    this.send({ case: 'leave', value: { reason, canReconnect: false, action: 0 } as never })
    this.leave()
  }

  leave(): void {
    // A leave message, a removal and the closing socket can all end up here; only the first finds
    // the seat in the room and does the work.
    if (!this.room.delete(this)) return
    clearInterval(this.keyFrames)
    this.tell(ParticipantInfo_State.DISCONNECTED)
    void this.publisher?.close()
    void this.subscriber?.close()
  }

  private send(message: SignalResponse['message']): void {
    // A step that was still waiting when the socket closed may get here; its message is dropped.
    if (this.socket.readyState === this.socket.OPEN)
      this.socket.send(new SignalResponse({ message }).toBinary())
  }

  private info(state = ParticipantInfo_State.ACTIVE): ParticipantInfo {
    const { sid, identity } = this
    const tracks = [...this.tracks.values()].map(({ info }) => info)
    const permission = { canPublish: true, canSubscribe: true, canPublishData: true }
    return new ParticipantInfo({ sid, identity, state, tracks, permission })
  }

  private others(): LiveKitSeat[] {
    return [...this.room].filter((seat) => seat !== this)
  }

  private tell(state?: ParticipantInfo_State): void {
    const value = { participants: [this.info(state)] } as never
    for (const other of this.others()) other.send({ case: 'update', value })
  }

  private receive(): RTCPeerConnection {
    const peer = new RTCPeerConnection(PEER)
    peer.onTrack.subscribe((track) => {
      // Of a camera in several sizes only the first goes on.
      const published = [...this.tracks.values()].find(
        ({ info, source }) => !source && kindOf(info) === track.kind,
      )
      if (!published) return
      published.source = track
      const receiver = peer.getTransceivers().find((one) => one.receiver.tracks.includes(track))?.receiver
      track.onReceiveRtp.subscribe((packet) => {
        // Only its packets tell the number of a track that is one of several sizes.
        if (track.kind === 'video')
          published.askKeyFrame ??= () => void receiver?.sendRtcpPLI(packet.header.ssrc)
        // Each sink gets its own copy, so that changing a header for one subscriber leaves the
        // others' packets alone.
        for (const sink of published.sinks) sink.writeRtp(packet.clone())
      })
    })
    return peer
  }

  /** Nothing but the next offer tells that a track is no longer published. */
  private endMissing(sdp: string): void {
    // Splits the offer into its media sections and leaves out the inactive ones. A track ends when
    // no section left names its cid; one without a source is spared, as it may be announced but
    // not offered yet.
    const live = sdp.split('\nm=').filter((part) => !part.includes('a=inactive'))
    const ended = [...this.tracks].filter(
      ([, { source, cid }]) => source && !live.some((part) => part.includes(cid)),
    )
    if (!ended.length) return
    for (const [sid] of ended) {
      // Must come before the deletion: each call runs up to its first wait at once, and until then
      // it still finds the track here and takes its sink away.
      for (const other of this.others()) void other.subscribe(sid, false)
      this.tracks.delete(sid)
    }
    this.tell()
  }

  /** Who comes later has nothing to begin with but a whole picture. */
  private askKeyFrames(): void {
    // Sound tracks, and videos without a packet so far, have nothing to call.
    for (const { askKeyFrame } of this.tracks.values()) askKeyFrame?.()
  }

  private async subscribe(sid: string, isWanted: boolean): Promise<void> {
    const owner = this.others().find((seat) => seat.tracks.has(sid))
    const published = owner?.tracks.get(sid)
    const held = this.subscribed.get(sid)
    // Already in the wanted state, so no new offer is needed. This also covers seats that never
    // subscribed to a track that ends.
    if (isWanted === Boolean(held)) return
    if (held) {
      // The publisher may have left already, so its side is optional, while this seat's sender is
      // removed all the same.
      published?.sinks.delete(held.track)
      this.subscriber?.removeTrack(held.sender)
      this.subscribed.delete(sid)
    } else if (owner && published) {
      this.subscriber ??= new RTCPeerConnection(PEER)
      const track = new MediaStreamTrack({ kind: kindOf(published.info) })
      // By this name the client knows whose track it is.
      const stream = new MediaStream({ id: `${owner.sid}|${sid}`, tracks: [track] })
      this.subscribed.set(sid, { track, sender: this.subscriber.addTrack(track, stream) })
      published.sinks.add(track)
    }
    await this.offer()
  }

  /** One at a time. */
  private async offer(): Promise<void> {
    // During an open offer this only notes that another is due; otherwise it clears the note, as
    // the offer made now holds all changes so far.
    this.mustOffer = this.isOffering
    if (this.isOffering || !this.subscriber) return
    // Set before the first wait, because another seat ending a track can call this in between.
    this.isOffering = true
    const offer = await describe(this.subscriber, 'offer')
    this.send({ case: 'offer', value: { type: 'offer', sdp: offer, id: (count += 1) } as never })
  }
}
