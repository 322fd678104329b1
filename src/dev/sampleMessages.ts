import { numbersFrom } from '@/core/testChance'
import type { Message } from '@/messaging/messages/records'
import { encodeWaveform } from '@/messaging/messages/voiceWave'
import { aMessage } from '@/messaging/testRecords'

/** The user of the samples, and whom they talk to. */
export const ME = 1
export const SARA = { senderId: 2, senderName: 'سارا رضایی', senderUsername: 'sara' }
export const LIAM = { senderId: 3, senderName: 'Liam O\u2019Connor', senderUsername: 'liam' }
const MINE = { senderId: ME, senderName: 'من', senderUsername: 'me' }

const START = Date.UTC(2026, 3, 12, 5, 30)

const sampleTime = (minute: number): string =>
  new Date(START + minute * 60_000).toISOString().slice(0, 19).replace('T', ' ')

export const sample = (id: number, more: Partial<Message>): Message =>
  aMessage({ id, ...MINE, content: '', isSeen: true, createdAt: sampleTime(id), ...more })

export const picture = (at: number): Partial<Message> => ({
  type: 'image',
  fileUrl: `/uploads/sample-${at % 8}.png`,
  fileName: `photo-${at}.jpg`,
  fileSize: 240_000 + at,
})

const wave = encodeWaveform(
  Array.from({ length: 100 }, (_, at) => 6 + 25 * Math.abs(Math.sin(at / 5) * Math.cos(at / 17))),
)

export const voice = (seconds: number): Partial<Message> => ({
  type: 'file',
  fileUrl: '/uploads/voice-sample.m4a',
  fileName: 'voice-sample.m4a',
  meta: { voice: { d: seconds, w: wave } },
})

export const file: Partial<Message> = {
  type: 'file',
  fileUrl: '/uploads/sample.pdf',
  fileName: 'برنامهٔ سفر شمال.pdf',
  fileSize: 1_843_200,
}

const TEXTS = [
  'سلام! خوبی؟',
  'Sure, see you there.',
  'آره، فقط یه کم دیر می\u200cرسم. ترافیک همت امروز خیلی سنگینه.',
  'باشه 👍',
  'Did you read the last chapter? I could not put the book down until two in the morning, and now I pay for it.',
  'یه کافهٔ تازه نزدیک پارک باز شده که کیک هویجش حرف نداره. اگه وقت داری عصر بریم یه سر بزنیم، حساب هم با من.',
  'ok',
  'نسخهٔ تازه رو روی گوشی نصب کردم، خیلی روون\u200cتر شده. فقط یه جا وقتی عکس می\u200cفرستم یه لحظه مکث داره؛ برات فیلمش رو می\u200cگیرم.\n\nبقیهٔ چیزها عالیه.',
  '😂😂',
  'https://example.org/the-long-way-home',
  'Meeting moved to 15:30, same room.',
  'دمت گرم ❤️',
]

/** A long talk of messages of every kind and height, oldest first. */
export function longTalk(count: number, firstId = 1): Message[] {
  const random = numbersFrom(7)
  return Array.from({ length: count }, (_, at) => {
    const id = firstId + at
    const kind = random()
    const side = random() < 0.45 ? {} : SARA
    const text = TEXTS[Math.floor(random() * TEXTS.length)] ?? ''
    const base = { ...side, createdAt: sampleTime(at * 7) }
    if (kind < 0.05) return sample(id, { ...base, ...picture(at) })
    if (kind < 0.08) return sample(id, { ...base, ...voice(3 + (at % 40)) })
    if (kind < 0.1) return sample(id, { ...base, ...file })
    const liked = kind < 0.16 ? [{ emoji: '❤️', userId: 2 }] : []
    const quoted = kind > 0.92 ? { id: id - 1, content: text, type: 'text' as const } : null
    return sample(id, { ...base, content: text, reactions: liked, replyTo: quoted && quoted.id })
  })
}
