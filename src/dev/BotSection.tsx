import { useEffect, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { useBots } from '@/bots/botsStore'
import { EphemeralNotes } from '@/bots/EphemeralNotes'
import { createSlash } from '@/bots/slash/slashController'
import { SlashPalette } from '@/bots/slash/SlashPalette'
import { MessageBubble } from '@/chat/bubble/MessageBubble'
import { Composer } from '@/chat/composer/Composer'
import { useLang } from '@/i18n/language'
import type { TextHook } from '@/ui/fields/textHook'
import { DevButton, say, Section } from './DevParts'
import { botMessages, botNotes, musicBots, NOWHERE, studioApps } from './sampleBots'
import { ME } from './sampleMessages'

/** The commands of a channel, with a way into its composer. */
function makeSlash() {
  const slash = createSlash(NOWHERE, NOWHERE)
  let setText: ((text: string) => void) | null = null
  const hook: TextHook = {
    ...slash.textHook,
    bind(setter) {
      setText = setter
      slash.textHook.bind(setter)
    },
  }
  return { slash, hook, write: (text: string) => setText?.(text) }
}

/** What bots answer, and how they are asked. */
export function BotSection() {
  const lang = useLang()
  const [{ slash, hook, write }] = useState(makeSlash)
  useEffect(() => {
    useBots.setState({
      serverBots: { [NOWHERE]: musicBots },
      channelApps: { [NOWHERE]: studioApps() },
      ephemeral: { [NOWHERE]: botNotes() },
    })
  }, [lang])
  const showForm = () => {
    const [app] = studioApps()
    const [cmd] = app?.commands ?? []
    if (app && cmd) slash.complete({ kind: 'app', app, cmd })
  }
  return (
    <Section title={say('بات\u200cها', 'Bots')}>
      <View testID="bots" style={styles.wide}>
        {botMessages().map((message) => (
          <MessageBubble key={message.id} message={message} myId={ME} isGroup showAvatar />
        ))}
      </View>
      <DevButton testID="bots-list" label={say('دستورها', 'Commands')} onPress={() => write('/')} />
      <DevButton testID="bots-form" label={say('فرم دستور', 'Form of a command')} onPress={showForm} />
      <View style={[styles.wide, styles.channel]}>
        <View style={styles.messages}>
          <EphemeralNotes channelId={NOWHERE} onOpenMedia={() => {}} />
          <SlashPalette slash={slash} />
        </View>
        <Composer
          replyTo={null}
          onCancelContext={() => {}}
          onSend={(text) => void slash.claim(text, () => {})}
          onTyping={() => {}}
          textHook={hook}
        />
      </View>
    </Section>
  )
}

const styles = StyleSheet.create({
  // To the edges of the screen, as in a channel.
  wide: { flexGrow: 1, flexBasis: '100%', marginHorizontal: -16 },
  channel: { height: 620 },
  messages: { flex: 1, justifyContent: 'flex-end' },
})
