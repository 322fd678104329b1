import { memo } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import { ChangeFade } from '@/chat/ChangeFade'
import { replySnippet } from '@/chat/texts/replySnippet'
import { useName } from '@/core/displayNames'
import { langDir, writtenDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import type { Message } from '@/messaging/messages/records'
import { Icon } from '@/ui/Icon'
import { IconButton } from '@/ui/IconButton'
import { barIn, barOut } from '@/ui/motion/chatAnim'
import { Moving } from '@/ui/motion/Moving'
import { OneLine } from '@/ui/text/OneLine'
import { textAt } from '@/ui/text/textAt'
import { colors, fonts, textStyles } from '@/ui/theme'
import { Fold } from './Fold'

const HEIGHT = 48

interface ContextBarProps {
  replyTo: Message | null
  editing: Message | null
  onCancel: () => void
}

/** Which message the text will answer or replace. */
export const ContextBar = memo(function ContextBar({ replyTo, editing, onCancel }: ContextBarProps) {
  const message = editing ?? replyTo
  return (
    <Fold open={message !== null} height={HEIGHT}>
      {message && (
        <Moving
          key={editing ? `e${editing.id}` : 'reply'}
          entering={barIn}
          exiting={barOut}
          style={styles.bar}
        >
          {editing && <Icon name="edit" size={17} color={colors.accent} />}
          <View style={styles.mark} />
          <View style={styles.texts}>
            <ChangeFade id={String(message.id)}>
              <Lines message={message} isEdit={editing !== null} />
            </ChangeFade>
          </View>
          <IconButton
            icon="close"
            label={t('common.cancel')}
            size={18}
            color={colors.textMuted}
            onPress={onCancel}
            style={styles.cancel}
          />
        </Moving>
      )}
    </Fold>
  )
})

function Lines({ message, isEdit }: { message: Message; isEdit: boolean }) {
  const name = useName(message.senderId, message.senderName)
  const snippet = replySnippet(message)
  return (
    <>
      <Text
        numberOfLines={1}
        maxFontSizeMultiplier={1.2}
        style={[styles.title, textAt('left', isEdit ? langDir() : writtenDir(name))]}
      >
        {isEdit ? t('chat.editMessage') : name}
      </Text>
      <OneLine maxFontSizeMultiplier={1.2} style={[styles.snippet, textAt('left', writtenDir(snippet))]}>
        {snippet}
      </OneLine>
    </>
  )
}

const styles = StyleSheet.create({
  bar: { flexDirection: 'row', alignItems: 'center', height: HEIGHT - 6, paddingLeft: 10, gap: 10 },
  mark: { width: 2, height: 32, borderRadius: 1, backgroundColor: colors.accent },
  texts: { flex: 1 },
  title: { ...textStyles.note, fontFamily: fonts.semibold, color: colors.accent },
  snippet: { ...textStyles.note, color: colors.textSecondary },
  cancel: { width: 38, height: 38 },
})
