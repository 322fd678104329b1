import { useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { MessageBubble } from '@/chat/bubble/MessageBubble'
import type { MessageBubbleProps } from '@/chat/bubbleTypes'
import { DateSeparator } from '@/chat/list/DateSeparator'
import type { Message } from '@/messaging/messages/records'
import { DevButton, say, Section } from './DevParts'
import { file, LIAM, ME, picture, sample, SARA, voice } from './sampleMessages'

type Row = Omit<MessageBubbleProps, 'message'> & { message: Message }

const text = (id: number, content: string, more: Partial<Message> = {}): Message =>
  sample(id, { content, ...more })

const plan = text(1, 'فردا ساعت ۷ صبح، میدان تجریش. کفش مناسب یادت نره.', SARA)

const mention = '@liam این مسیر رو دیدی؟ https://example.org/trail'

const tiles = (count: number, more: Partial<Message> = {}): Message[] =>
  Array.from({ length: count }, (_, at) =>
    sample(200 + count * 10 + at, { ...picture(at), albumId: `album-${count}`, ...more }),
  )

const rows: Row[] = [
  { message: plan, showAvatar: true },
  { message: text(2, 'Ok!', SARA) },
  { message: text(3, 'باشه 👍'), showAvatar: true },
  { message: text(4, 'I will bring the tea. Should I also take the big camera, or is the phone enough?') },
  { message: text(5, 'سلام! می\u200cرسم، فقط یه کم دیر. ترافیک همت امروز خیلی سنگینه.', { isSeen: false }) },
  { message: text(6, 'ساعت ۷ یا ۷ و نیم؟', { isEdited: true }), replied: plan },
  {
    message: text(7, 'Seven. The gate closes early.', { ...SARA, isEdited: true }),
    showAvatar: true,
    replied: plan,
  },
  {
    message: text(8, 'یه مسیر تازه پیدا کردم بالای دربند.', {
      ...SARA,
      forwardedFromName: 'امید احمدی',
      reactions: [
        { emoji: '❤️', userId: 1 },
        { emoji: '❤️', userId: 2 },
        { emoji: '🔥', userId: 3 },
      ],
    }),
  },
  {
    message: text(9, 'Great, thanks!', {
      forwardedFromName: 'Emma',
      reactions: [{ emoji: '👍', userId: 2 }],
    }),
    showAvatar: true,
  },
  { message: sample(10, { ...picture(1) }) },
  { message: sample(11, { ...SARA, ...picture(2) }), showAvatar: true },
  { message: tiles(3)[0] as Message, album: tiles(3), showAvatar: true },
  {
    message: tiles(5, SARA)[0] as Message,
    album: tiles(5, {
      ...SARA,
      content: 'هفتهٔ پیش، دربند. هوا عالی بود و تا بالا رفتیم، جای همه خیلی خالی بود.',
    }),
    showAvatar: true,
  },
  {
    message: sample(12, {
      type: 'video',
      fileUrl: '/uploads/a.mp4',
      fileName: 'sunrise-over-the-mountains-and-the-sea.mp4',
    }),
    showAvatar: true,
  },
  { message: sample(13, voice(14)) },
  { message: sample(14, { ...SARA, ...voice(5) }), showAvatar: true },
  { message: sample(15, { ...SARA, ...file }) },
  { message: sample(16, file), showAvatar: true },
  {
    message: sample(17, {
      type: 'file',
      fileUrl: '/uploads/a.mp3',
      fileName: 'morning_song.mp3',
      fileSize: 4_100_000,
    }),
  },
  { message: text(18, '', { isDeleted: true }) },
  { message: text(19, '', { ...SARA, isDeleted: true }), showAvatar: true },
  { message: text(-1, 'در راه\u2026', { tempId: 'a', sending: true }), showAvatar: true },
  {
    message: text(-2, 'این یکی نرفت', { tempId: 'b', failed: true }),
    onRetry: () => {},
    onDiscard: () => {},
  },
  { message: text(-3, 'Refused', { tempId: 'c', failed: true, final: true }), onDiscard: () => {} },
  {
    message: text(20, mention, { ...LIAM, meta: { mentions: [{ o: 0, l: 5, n: 'Liam', u: 3 }] } }),
    isGroup: true,
    showAvatar: true,
    mentioned: true,
  },
  { message: text(21, 'Yes, looks steep.', LIAM), isGroup: true },
  { message: text(22, 'منم میام', SARA), isGroup: true, showAvatar: true },
  { message: sample(23, { ...SARA, type: 'system', content: '{"event":"call_missed","duration":0}' }) },
  { message: sample(24, { ...SARA, type: 'system', content: 'سارا گروه را ساخت' }) },
]

/** Every kind of message, side by side. */
export function BubbleSection() {
  const [selecting, setSelecting] = useState(false)
  const [selected, setSelected] = useState<readonly number[]>([2, 4])
  const [status, setStatus] = useState<Partial<Message>>({ id: -9, tempId: 't', sending: true })
  const confirm = () => setStatus(status.sending ? { id: 99, isSeen: false } : { id: 99, isSeen: true })
  const all = [...rows, { message: text(99, 'نوشته شد، رفت، خوانده شد', { tempId: 't', ...status }) }]
  return (
    <Section title={say('پیام\u200cها', 'Messages')}>
      <DevButton
        testID="bubbles-select"
        label={say('انتخاب', 'Select')}
        onPress={() => setSelecting(!selecting)}
      />
      <DevButton testID="bubbles-confirm" label={say('پیشرفت ارسال', 'Send on')} onPress={confirm} />
      <View testID="bubbles" style={styles.list}>
        <DateSeparator label={say('امروز', 'Today')} />
        {all.map((row, at) => (
          <MessageBubble
            key={at}
            myId={ME}
            isOwn={row.message.senderId === ME}
            selecting={selecting}
            selected={selected.includes(row.message.id)}
            onToggleSelect={({ id }) =>
              setSelected((old) => (old.includes(id) ? old.filter((one) => one !== id) : [...old, id]))
            }
            onReply={() => {}}
            onLongPress={() => {}}
            onJumpTo={() => {}}
            onToggleReaction={() => {}}
            {...row}
          />
        ))}
      </View>
    </Section>
  )
}

const styles = StyleSheet.create({
  // To the edges of the screen, as in a chat.
  list: { flexGrow: 1, flexBasis: '100%', marginHorizontal: -16, paddingBottom: 10 },
})
