import type { CallRecord } from '@/core/protocol'
import { isolate } from '@/i18n/direction'
import { dayKey } from '@/i18n/format'
import { localDigits, t, tDynamic, type TextKey } from '@/i18n/text'
import type { Message } from '@/messaging/messages/records'
import { readCallRecord } from '@/messaging/messages/systemEventText'

/** How a call that one row began has ended. */
export interface CallPair {
  /** In seconds; null for a missed call that tells none. */
  duration: number | null
  callType?: CallRecord['callType']
  missed?: true
}

export interface CallPairs {
  /** By the id of the row that began the call. */
  merged: Map<number, CallPair>
  /** Ids of the rows that ended one; the list leaves them out. */
  skip: Set<number>
}

type SystemRow = Pick<Message, 'id' | 'type' | 'content' | 'createdAt'>

const readEvent = (row: Pick<Message, 'type' | 'content'>) =>
  row.type === 'system' ? readCallRecord(row.content) : null

const durationOf = (event: CallRecord): number | null =>
  event.duration == null ? null : Number(event.duration) || 0

/** Joins the start of each call with its end of the same day. Oldest row first. */
export function pairCallEvents(messages: readonly SystemRow[]): CallPairs {
  const pairs: CallPairs = { merged: new Map(), skip: new Set() }
  let open: { row: SystemRow; event: CallRecord } | null = null
  for (const row of messages) {
    const event = readEvent(row)
    if (!event) continue
    if (event.event === 'call_started') {
      open = { row, event }
      continue
    }
    if (open && dayKey(open.row.createdAt) === dayKey(row.createdAt)) {
      const missed = event.event === 'call_missed'
      const callType = open.event.callType ?? event.callType
      pairs.merged.set(open.row.id, {
        duration: durationOf(event) ?? (missed ? null : 0),
        ...(callType && { callType }),
        ...(missed && { missed }),
      })
      pairs.skip.add(row.id)
    }
    open = null
  }
  return pairs
}

const minuteWords = (minutes: number) =>
  minutes === 1 ? t('chat.durMinute') : t('chat.durMinutes', { n: localDigits(minutes) })

export function callDurationWords(seconds: number): string {
  const minutes = Math.floor(Math.max(0, Number(seconds) || 0) / 60)
  if (minutes === 0) return t('chat.durSeconds')
  if (minutes < 60) return minuteWords(minutes)
  const hours = Math.floor(minutes / 60)
  const hourWords = hours === 1 ? t('chat.durHour') : t('chat.durHours', { n: localDigits(hours) })
  const rest = minutes % 60
  return rest ? t('chat.durJoin', { a: hourWords, b: minuteWords(rest) }) : hourWords
}

export interface CallLineParts {
  icon: 'call' | 'video' | 'missed' | 'ended'
  before: string
  /** Stands between the two halves; '' when the sentence names nobody. */
  name: string
  after: string
  text: string
}

interface Sentence {
  key: TextKey
  duration: number | null
  icon: CallLineParts['icon']
}

function startedSentence(isVideo: boolean, duration: number | null): Sentence {
  const icon = isVideo ? 'video' : 'call'
  if (duration === null)
    return { key: isVideo ? 'chat.videoCallStartedBy' : 'chat.callStartedBy', duration, icon }
  return { key: isVideo ? 'chat.videoCallLasted' : 'chat.callLasted', duration, icon }
}

function missedSentence(isVideo: boolean, duration: number | null): Sentence {
  const icon = 'missed'
  if (duration === null) {
    return { key: isVideo ? 'chat.videoCallMissedFromShort' : 'chat.callMissedFromShort', duration, icon }
  }
  return { key: isVideo ? 'chat.videoCallMissedFrom' : 'chat.callMissedFrom', duration, icon }
}

function sentenceOf(event: CallRecord, pair: CallPair | null | undefined, isOwn: boolean): Sentence {
  const isVideo = (pair?.callType ?? event.callType) === 'video'
  if (event.event === 'call_ended') {
    return { key: 'chat.callEndedAfterWords', duration: durationOf(event) ?? 0, icon: 'ended' }
  }
  const isStart = event.event === 'call_started'
  const duration = isStart ? (pair?.duration ?? null) : durationOf(event)
  const isMissed = !isOwn && (isStart ? !!pair?.missed : true)
  return isMissed ? missedSentence(isVideo, duration) : startedSentence(isVideo, duration)
}

/** The sentence for a row of a call, cut at the name; null for any other row. */
export function callLine(
  message: Pick<Message, 'type' | 'content' | 'senderId' | 'senderName'>,
  pair: CallPair | null | undefined,
  myId: number | null | undefined,
): CallLineParts | null {
  const event = readEvent(message)
  if (!event) return null
  const { key, duration, icon } = sentenceOf(event, pair, !!myId && Number(message.senderId) === myId)
  const sentence = tDynamic(key, duration === null ? undefined : { duration: callDurationWords(duration) })
  const [before = '', after] = sentence.split('{name}')
  if (after === undefined) return { icon, before, name: '', after: '', text: before }
  const name = message.senderName || ''
  return { icon, before, name, after, text: before + (name && isolate(name)) + after }
}
