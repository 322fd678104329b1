import { memo, useCallback, useEffect, useRef, useState } from 'react'
import { StyleSheet, useWindowDimensions, View } from 'react-native'
import { useStore } from 'zustand'
import { EmojiPanel } from '@/chat/emoji/EmojiPanel'
import { deleteBefore, insertAt, type TextEdit } from '@/chat/emoji/emojiTextRules'
import { rememberEmoji } from '@/chat/emoji/recentEmoji'
import { rememberGif } from '@/chat/gifs/recentGifs'
import { RecordingStrip } from '@/chat/recording/RecordingStrip'
import { RecordTip } from '@/chat/recording/RecordTip'
import { useVoiceRecording } from '@/chat/recording/useVoiceRecording'
import type { GifItem } from '@/core/protocol'
import { t } from '@/i18n/text'
import { useKeepFocus } from '@/platform/keyboard/keepFocus'
import { softKeyboard } from '@/platform/keyboard/softKeyboard'
import { textFieldFocused } from '@/platform/keyboard/textFocus'
import { usePresence } from '@/ui/motion/usePresence'
import { colors } from '@/ui/theme'
import { useBackWhile } from '@/ui/useBackWhile'
import { useLatest } from '@/ui/useLatest'
import { ComposerButton } from './ComposerButton'
import { isBlank } from './composerDraft'
import type { ComposerFieldHandle } from './composerFieldTypes'
import { ComposerFrame } from './ComposerFrame'
import type { ComposerProps } from './composerTypes'
import { ContextBar } from './ContextBar'
import { DraftField } from './DraftField'
import { FocusRing } from './FocusRing'
import { MentionList, type MentionListHandle } from './MentionList'
import { PanelPlace } from './PanelPlace'
import { SendSlot } from './SendSlot'
import { moveCaretSoon, useComposerDraft } from './useComposerDraft'
import { useEmojiPanel } from './useEmojiPanel'

const SPACE = 10
/** As high as the chat's header and the composer. */
const BARS = 116

/** Where messages are written. What a text means is for its screen to say. */
export const Composer = memo(function Composer(props: ComposerProps) {
  const { replyTo, editing = null, onCancelContext, onSend, onEdit, onAttach, mention, onGif } = props
  const { placeholder = t('chat.placeholder'), bottomInset = 0 } = props
  const view = useRef<View>(null)
  useKeepFocus(view)
  const field = useRef<ComposerFieldHandle>(null)
  const mentions = useRef<MentionListHandle>(null)
  const [focused, setFocused] = useState(false)
  const draft = useComposerDraft(props, field)
  const panel = useEmojiPanel(field)
  const [panelShown, panelGone] = usePresence(panel.open)
  const recording = useVoiceRecording(props.onVoice)
  const recordingMode = useStore(recording.store, (state) => state.mode)

  const put = useCallback(
    (edit: TextEdit) => {
      draft.put(edit)
      moveCaretSoon(draft, field, edit.cursor)
    },
    [draft],
  )
  const pickEmoji = useCallback(
    (emoji: string) => {
      const { text, selection } = draft.store.getState()
      rememberEmoji(emoji)
      put(insertAt(text, selection, emoji))
    },
    [draft, put],
  )
  const deleteBack = useCallback(() => {
    const { text, selection } = draft.store.getState()
    const edit = deleteBefore(text, selection)
    if (edit.text !== text) put(edit)
  }, [draft, put])

  const pickGif = useLatest((item: GifItem) => {
    rememberGif(item)
    onGif?.(item)
  })

  const send = useLatest(() => {
    if (recordingMode === 'locked') return recording.finish(true)
    const { text } = draft.store.getState()
    if (isBlank(text)) return
    if (!editing) {
      onSend(text)
      recording.noteSend()
      draft.clear()
    } else if (onEdit?.(text) !== false) {
      draft.endEdit(true)
    }
  })
  /** Typed on real keys, the text goes on; for fingers a keyboard would come up. */
  const writeOn = useCallback(() => {
    if (!softKeyboard.isUsed()) field.current?.focus()
  }, [])
  const cancelContext = useLatest(() => {
    onCancelContext()
    writeOn()
  })
  const takeKey = useLatest((key: string) => {
    if (mentions.current?.takeKey(key) || props.textHook?.onKey?.(key)) return true
    if (key !== 'Enter' || softKeyboard.isUsed()) return false
    send()
    return true
  })

  const { open: panelOpen } = panel
  // In a low window the chat's header and the composer stay above it.
  const height = Math.min(panel.height, useWindowDimensions().height - BARS)
  useBackWhile(panelOpen, () => {
    panel.close()
    writeOn()
  })
  useBackWhile(recordingMode !== null, () => recording.finish(false))
  // A chat is opened to write in it.
  useEffect(() => {
    if (!textFieldFocused()) writeOn()
  }, [writeOn])
  // The buttons that begin and end a recording go. In the field, Enter sends it.
  useEffect(() => {
    if (recordingMode !== 'locked') return
    writeOn()
    return writeOn
  }, [recordingMode, writeOn])

  return (
    <ComposerFrame
      ref={view}
      mentions={
        mention &&
        focused &&
        !recordingMode && <MentionList ref={mentions} draft={draft} source={mention} onPick={put} />
      }
    >
      <View style={[styles.box, { paddingBottom: SPACE + (panelShown ? 0 : bottomInset) }]}>
        <RecordTip recording={recording} />
        <ContextBar replyTo={replyTo} editing={editing} onCancel={cancelContext} />
        <View style={styles.row}>
          <View style={styles.pill}>
            <ComposerButton
              icon={panelOpen ? 'keyboard' : 'smile'}
              label={t(panelOpen ? 'chat.emojiKeyboard' : 'chat.emoji')}
              expanded={panelOpen}
              disabled={recordingMode !== null}
              onPress={panelOpen ? panel.toKeyboard : panel.show}
            />
            {onAttach && !editing && (
              <ComposerButton
                icon="attach"
                label={t('chat.attach')}
                disabled={recordingMode !== null}
                onPress={onAttach}
              />
            )}
            <DraftField
              ref={field}
              draft={draft}
              placeholder={editing ? t('chat.editPh') : placeholder}
              frozen={recordingMode !== null}
              onFocusChange={setFocused}
              onKey={takeKey}
            />
            <RecordingStrip recording={recording} />
            <FocusRing on={focused && !recordingMode} />
            <FocusRing on={recordingMode !== null} color={colors.recordingRing} />
          </View>
          <SendSlot
            draft={draft}
            editing={editing !== null}
            recording={props.onVoice ? recording : null}
            onSend={send}
          />
        </View>
      </View>
      {panelShown && (
        <PanelPlace open={panelOpen} height={height} overKeyboard={panel.overKeyboard} onGone={panelGone}>
          <EmojiPanel
            height={height}
            disabled={recordingMode !== null}
            onPick={pickEmoji}
            onBackspace={deleteBack}
            onGif={onGif && !editing ? pickGif : undefined}
          />
        </PanelPlace>
      )}
      {panelShown && bottomInset > 0 && <View style={[styles.floor, { height: bottomInset }]} />}
    </ComposerFrame>
  )
})

const styles = StyleSheet.create({
  box: { paddingTop: 6, paddingHorizontal: SPACE },
  row: { flexDirection: 'row', alignItems: 'flex-end', gap: 8 },
  pill: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'flex-end',
    paddingLeft: 2,
    paddingRight: 8,
    borderRadius: 20,
    backgroundColor: colors.composerBg,
  },
  floor: { backgroundColor: colors.bgSecondary },
})
