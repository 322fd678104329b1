import { StyleSheet, Text, View } from 'react-native'
import { type CallLineParts, callLine, type CallPair } from '@/chat/texts/callLines'
import { systemLabel } from '@/chat/texts/replySnippet'
import { useName } from '@/core/displayNames'
import { isolate } from '@/i18n/direction'
import type { Message } from '@/messaging/messages/records'
import { welcomeTemplate } from '@/messaging/messages/systemEventText'
import { Icon } from '@/ui/Icon'
import type { IconName } from '@/ui/iconPaths'
import { AppText } from '@/ui/text/AppText'
import { readingRow } from '@/ui/text/readingRow'
import { colors, fonts } from '@/ui/theme'
import { useTextSizes } from './chatSized'

const CALL_ICONS = {
  call: 'phone',
  video: 'video',
  missed: 'phone-off',
  ended: 'phone-off',
} satisfies Record<CallLineParts['icon'], IconName>

interface SystemLineProps {
  m: Message
  welcomeLines?: boolean
  callPair?: CallPair
  myId?: number | null
}

/** A line between the bubbles: who came, who called, what changed. */
export function SystemLine({ m, welcomeLines, callPair, myId }: SystemLineProps) {
  const sizes = useTextSizes()
  if (welcomeLines) return <WelcomeLine m={m} size={sizes.small} />
  const parts = callLine(m, callPair, myId)
  if (parts) return <CallLine parts={parts} senderId={m.senderId} size={sizes.small} />
  return (
    <View style={styles.pill}>
      <AppText style={[styles.text, sizes.small]}>{systemLabel(m)}</AppText>
    </View>
  )
}

type Size = { fontSize: number }

function WelcomeLine({ m, size }: { m: Message; size: Size }) {
  const name = useName(m.senderId, m.senderName || m.senderUsername || '')
  const [before, after] = welcomeTemplate(m.id).split('{name}')
  return (
    <View style={styles.pill}>
      <AppText style={[styles.text, size]}>
        {before}
        <Text style={styles.name}>{isolate(name)}</Text>
        {after}
      </AppText>
    </View>
  )
}

function CallLine({ parts, senderId, size }: { parts: CallLineParts; senderId: number | null; size: Size }) {
  const name = useName(senderId, parts.name)
  const color = parts.icon === 'missed' ? colors.danger : colors.textMuted
  return (
    <View accessible accessibilityLabel={parts.text} style={[styles.pill, styles.call, readingRow()]}>
      <Icon name={CALL_ICONS[parts.icon]} size={12} color={color} />
      <AppText style={[styles.text, styles.callText, size, { color }]}>
        {parts.before}
        {parts.name !== '' && <Text style={styles.name}>{isolate(name)}</Text>}
        {parts.after}
      </AppText>
    </View>
  )
}

const styles = StyleSheet.create({
  pill: {
    alignSelf: 'center',
    maxWidth: '88%',
    marginVertical: 6,
    paddingVertical: 4,
    paddingHorizontal: 12,
    borderRadius: 12,
    backgroundColor: colors.bgSecondary,
  },
  text: { color: colors.textMuted, fontFamily: fonts.regular, textAlign: 'center' },
  name: { fontFamily: fonts.semibold },
  call: { alignItems: 'center', gap: 6 },
  callText: { flexShrink: 1 },
})
