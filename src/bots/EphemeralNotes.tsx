import { memo, useRef } from 'react'
import { ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native'
import { isolate, langDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import type { MediaItem } from '@/media/openMediaFrom'
import type { EphemeralNote } from '@/messaging/channels/channelNoteRules'
import { useKeepFocus } from '@/platform/keyboard/keepFocus'
import { Icon } from '@/ui/Icon'
import { PressScale } from '@/ui/motion/PressScale'
import { AppText } from '@/ui/text/AppText'
import { OneLine } from '@/ui/text/OneLine'
import { textAt } from '@/ui/text/textAt'
import { colors, fonts, textStyles } from '@/ui/theme'
import { botColors } from './botColors'
import { shownText } from './botFields'
import { hidesContent } from './botMessageRules'
import { dismissEphemeral, useEphemeral } from './botsStore'
import { BotText } from './BotText'
import { Embeds } from './embeds/Embeds'
import { BotCard } from './music/BotCard'

interface EphemeralNotesProps {
  channelId: number
  onOpenMedia: (item: MediaItem) => void
}

/** What bots told this user alone, the newest in view. */
export const EphemeralNotes = memo(function EphemeralNotes({ channelId, onOpenMedia }: EphemeralNotesProps) {
  const notes = useEphemeral(channelId)
  return notes.length > 0 ? <Strip notes={notes} onOpenMedia={onOpenMedia} /> : null
})

interface StripProps extends Pick<EphemeralNotesProps, 'onOpenMedia'> {
  notes: EphemeralNote[]
}

function Strip({ notes, onOpenMedia }: StripProps) {
  const window = useWindowDimensions()
  const width = Math.min(520, Math.max(200, window.width - 40))
  const scroller = useRef<ScrollView>(null)
  const view = useRef<View>(null)
  useKeepFocus(view)
  return (
    <View ref={view} testID="ephemeral-notes">
      <ScrollView
        ref={scroller}
        keyboardShouldPersistTaps="always"
        onContentSizeChange={() => scroller.current?.scrollToEnd({ animated: false })}
        style={{ flexGrow: 0, maxHeight: Math.min(320, Math.round(window.height * 0.32)) }}
        contentContainerStyle={styles.notes}
      >
        {notes.map((note) => (
          <Note key={note.id} note={note} width={width} onOpenMedia={onOpenMedia} />
        ))}
      </ScrollView>
    </View>
  )
}

interface NoteProps extends Pick<EphemeralNotesProps, 'onOpenMedia'> {
  note: EphemeralNote
  width: number
}

const Note = memo(function Note({ note, width, onOpenMedia }: NoteProps) {
  const { id, app, channelId, meta = null } = note
  const inner = width - 2 * SIDE
  return (
    <View style={[styles.note, { width }]}>
      <View style={styles.head}>
        <Icon name="eye-off" size={12} color={colors.textMuted} />
        <OneLine style={[styles.onlyYou, textAt('left', langDir())]}>{t('music.onlyYou')}</OneLine>
        <PressScale accessibilityRole="button" hitSlop={8} onPress={() => dismissEphemeral(channelId, id)}>
          <AppText style={styles.dismiss}>{t('music.dismiss')}</AppText>
        </PressScale>
      </View>
      {app ? (
        <AppNote note={note} width={inner} onOpenMedia={onOpenMedia} />
      ) : (
        <BotCard m={{ id: 0, channelId, meta, content: shownText(note.content) }} live bare width={inner} />
      )}
    </View>
  )
})

function AppNote({ note, width, onOpenMedia }: NoteProps) {
  const sender = shownText(note.senderName)
  const content = shownText(note.content)
  const m = { meta: note.meta ?? null }
  if (note.thinking) {
    return <AppText style={styles.thinking}>{`${isolate(sender)} ${t('apps.thinking')}…`}</AppText>
  }
  if (note.notice === 'no_answer') {
    return <AppText style={styles.text}>{t('apps.noAnswer', { name: isolate(sender) })}</AppText>
  }
  return (
    <View style={styles.body}>
      <BotText lines={1} style={styles.sender}>
        {sender}
      </BotText>
      {content && !hidesContent(m) ? <BotText style={styles.text}>{content}</BotText> : null}
      <Embeds m={m} width={width} live onOpenMedia={onOpenMedia} />
    </View>
  )
}

const SIDE = 13

const styles = StyleSheet.create({
  notes: { alignItems: 'center', gap: 6, paddingHorizontal: 8, paddingBottom: 4 },
  note: {
    gap: 4,
    paddingVertical: 8,
    paddingHorizontal: SIDE - 1,
    borderRadius: 12,
    borderWidth: 1,
    borderStyle: 'dashed',
    borderColor: botColors.noteEdge,
    backgroundColor: botColors.note,
  },
  head: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  onlyYou: { ...textStyles.tiny, fontFamily: fonts.regular, flex: 1, color: colors.textMuted },
  dismiss: { ...textStyles.hint, fontFamily: fonts.semibold, color: colors.accent },
  thinking: { ...textStyles.note, color: colors.textMuted },
  body: { gap: 2 },
  sender: { ...textStyles.hint, fontFamily: fonts.bold, color: colors.textSecondary },
  text: { ...textStyles.note, color: colors.textPrimary },
})
