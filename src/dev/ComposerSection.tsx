import { useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { Composer } from '@/chat/composer/Composer'
import type { MentionSource } from '@/chat/composer/useMentionMembers'
import type { Message } from '@/messaging/messages/records'
import type { TextHook } from '@/ui/fields/textHook'
import { DevButton, say, Section } from './DevParts'
import { LIAM, sample, SARA } from './sampleMessages'

const LONG_FA =
  'یه کافهٔ تازه نزدیک پارک باز شده که کیک هویجش حرف نداره. اگه وقت داری عصر بریم یه سر بزنیم، حساب هم با من.\nThe address is 12 Garden Road.\nساعت ۶ خوبه؟'
const LONG_EN =
  'I put the book on your desk this morning, the one about the long way home. Read the last chapter first if you like, it makes just as much sense, and then tell me what you think of the ending. I could not put it down until two.'

const PEOPLE = [
  'سارا رضایی',
  'Liam O\u2019Connor',
  'آرش کمانگیر',
  'Emma',
  'مریم نوروزی زاده\u200cی اصل',
  'Noah',
]
const USERNAMES = ['sara', 'liam', 'arash', 'emma_w', 'maryam', 'noah']

const everyone: MentionSource = {
  members: PEOPLE.map((name, at) => ({
    id: at + 2,
    username: USERNAMES[at] ?? '',
    name,
    avatar: null,
    online: at % 2 === 0,
  })),
  roles: [],
  everyone: true,
  anyRole: false,
  load: () => {},
}

const replied = sample(1, {
  ...SARA,
  content: 'فردا ساعت ۷ صبح، میدان تجریش. کفش مناسب یادت نره، مسیر سنگیه.',
})
const other = sample(2, { ...LIAM, content: 'Yes, looks steep.' })
const own = sample(3, { content: 'می\u200cرسم، فقط یه کم دیر.' })

/** Holds the way into the composer's text. */
function makeHook() {
  let setText: ((text: string) => void) | null = null
  const hook: TextHook = { onText: () => {}, bind: (setter) => (setText = setter) }
  return { hook, write: (text: string) => setText?.(text) }
}

/** Where messages are written, brought into each of its states. */
export function ComposerSection() {
  const [{ hook, write }] = useState(makeHook)
  const [replyTo, setReplyTo] = useState<Message | null>(null)
  const [editing, setEditing] = useState<Message | null>(null)
  const answer = (message: Message) => {
    setEditing(null)
    setReplyTo(message)
  }
  const drop = () => {
    setEditing(null)
    setReplyTo(null)
  }
  return (
    <Section title={say('نوشتن پیام', 'Writing')}>
      <DevButton testID="composer-empty" label={say('خالی', 'Empty')} onPress={() => write('')} />
      <DevButton
        testID="composer-fa"
        label={say('فارسی بلند', 'Long Persian')}
        onPress={() => write(LONG_FA)}
      />
      <DevButton
        testID="composer-en"
        label={say('انگلیسی بلند', 'Long English')}
        onPress={() => write(LONG_EN)}
      />
      <DevButton testID="composer-reply" label={say('پاسخ', 'Reply')} onPress={() => answer(replied)} />
      <DevButton
        testID="composer-other"
        label={say('پاسخ به دیگری', 'Reply to another')}
        onPress={() => answer(other)}
      />
      <DevButton testID="composer-edit" label={say('ویرایش', 'Edit')} onPress={() => setEditing(own)} />
      <DevButton testID="composer-mention" label={say('منشن', 'Mention')} onPress={() => write('@')} />
      <View style={styles.screen}>
        <Composer
          replyTo={replyTo}
          editing={editing}
          onCancelContext={drop}
          onSend={drop}
          onEdit={(text) => {
            const isSaved = text.trim() !== ''
            if (isSaved) drop()
            return isSaved
          }}
          onTyping={() => {}}
          onAttach={() => {}}
          onVoice={async () => {}}
          onGif={() => {}}
          mention={everyone}
          textHook={hook}
        />
      </View>
    </Section>
  )
}

const styles = StyleSheet.create({
  // To the edges of the screen, with room above for what floats there.
  screen: {
    flexGrow: 1,
    flexBasis: '100%',
    minHeight: 300,
    justifyContent: 'flex-end',
    marginHorizontal: -16,
  },
})
