import { type ReactNode, useState } from 'react'
import { ActivityIndicator, Pressable, StyleSheet, TextInput, View } from 'react-native'
import { AuthButton } from '@/auth/AuthButton'
import { authColors } from '@/auth/authColors'
import { AuthField } from '@/auth/AuthField'
import { authStyles } from '@/auth/authStyles'
import { EmailInput } from '@/auth/EmailInput'
import { cleanEmail } from '@/auth/emailRules'
import { type AbroadThread as Thread, LIMITS } from '@/core/protocol'
import { api } from '@/core/service/api'
import { formErrorText } from '@/core/service/serverErrorText'
import { dirStyle, fieldDir } from '@/i18n/direction'
import { isFa } from '@/i18n/language'
import { t } from '@/i18n/text'
import { Icon } from '@/ui/Icon'
import { PressScale } from '@/ui/motion/PressScale'
import { AppText } from '@/ui/text/AppText'
import { OneLine } from '@/ui/text/OneLine'
import { readingRow } from '@/ui/text/readingRow'
import { WrittenText } from '@/ui/text/WrittenText'
import { accentA, colors, fonts, textStyles, whiteA } from '@/ui/theme'
import { sessionToast } from '@/ui/toast/sessionToast'
import { toast } from '@/ui/toast/toast'
import { useBusy } from '@/ui/useBusy'
import { readAbroadThread } from './abroadThreadRecord'
import { useAbroadThread } from './useAbroadThread'

const REPLY_MIN = 2

/** One at a time: of two answers that cross, the older one would hide what the newer one brought. */
type Task = 'email' | 'reply'

interface PartProps {
  thread: Thread
  take: (thread: Thread) => void
  running: Task | null
  run: (task: Task, work: () => Promise<void>) => void
}

/** What the user and the service's staff wrote about a request from abroad. */
export function AbroadThread() {
  const { thread, take } = useAbroadThread()
  const { busy, run } = useBusy()
  const [latest, setLatest] = useState<Task | null>(null)
  if (!thread?.status) return null
  const { messages, canReply } = thread
  const parts: PartProps = {
    thread,
    take,
    running: busy ? latest : null,
    run: (task, work) =>
      void run(() => {
        setLatest(task)
        return work()
      }),
  }
  return (
    <View style={styles.thread}>
      <AnswerAddress {...parts} />
      {messages.length > 0 && (
        <View style={styles.messages}>
          {messages.map((message) => (
            <ThreadMessage key={message.id} {...message} />
          ))}
        </View>
      )}
      {canReply && messages.length > 0 && <Reply {...parts} />}
    </View>
  )
}

function AnswerAddress({ thread: { email }, take, running, run }: PartProps) {
  /** null while the address is only shown. */
  const [draft, setDraft] = useState<string | null>(null)
  const [focused, setFocused] = useState(false)

  const save = () =>
    run('email', async () => {
      const address = cleanEmail(draft)
      if (!address) return toast(t('auth.abroadEmailNeeded'))
      const say = sessionToast()
      try {
        take(await api.abroadSetEmail(address))
        setDraft(null)
        say(t('account.thread.saved'), '✅')
      } catch (failure) {
        say(formErrorText(failure))
      }
    })

  if (email && draft === null) {
    return (
      <View style={[styles.address, readingRow()]}>
        <Icon name="mail" size={18} color={colors.accent} />
        <View style={styles.fill}>
          <AppText style={authStyles.muted}>{t('account.thread.email')}</AppText>
          <OneLine style={[styles.email, dirStyle('ltr'), isFa() && styles.emailRight]}>{email}</OneLine>
        </View>
        <Pressable
          accessibilityRole="button"
          hitSlop={8}
          onPress={() => setDraft(email)}
          style={styles.change}
        >
          <Icon name="edit" size={14} color={colors.textSecondary} />
          <AppText style={styles.changeText}>{t('account.thread.change')}</AppText>
        </Pressable>
      </View>
    )
  }
  return (
    <View>
      <AppText style={[authStyles.muted, styles.addressLabel]}>
        {t(email ? 'auth.abroadEmail' : 'account.thread.noEmail')}
      </AppText>
      <View style={styles.editor}>
        <View style={styles.fill}>
          <AuthField focused={focused}>
            <EmailInput
              autoFocus={draft !== null}
              value={draft ?? ''}
              onChangeText={setDraft}
              onSubmitEditing={save}
              onFocus={() => setFocused(true)}
              onBlur={() => setFocused(false)}
              style={[authStyles.input, dirStyle('ltr')]}
            />
          </AuthField>
        </View>
        <EditorButton label={t('account.thread.save')} disabled={running !== null} onPress={save}>
          {running === 'email' ? (
            <ActivityIndicator size="small" color={colors.accent} />
          ) : (
            <Icon name="check" size={18} color={colors.accent} />
          )}
        </EditorButton>
        {email ? (
          <EditorButton label={t('common.cancel')} onPress={() => setDraft(null)}>
            <Icon name="close" size={18} color={colors.textSecondary} />
          </EditorButton>
        ) : null}
      </View>
    </View>
  )
}

interface EditorButtonProps {
  label: string
  disabled?: boolean
  onPress: () => void
  children: ReactNode
}

function EditorButton({ label, disabled, onPress, children }: EditorButtonProps) {
  return (
    <PressScale
      accessibilityRole="button"
      accessibilityLabel={label}
      disabled={disabled}
      onPress={onPress}
      style={styles.editorButton}
    >
      {children}
    </PressScale>
  )
}

const DECISIONS = {
  approved: { text: 'account.thread.approved', color: colors.accent },
  rejected: { text: 'account.thread.rejected', color: colors.danger },
} as const

function ThreadMessage({ from, kind, body }: Thread['messages'][number]) {
  const isMine = from === 'applicant'
  const decision = kind === 'approved' || kind === 'rejected' ? DECISIONS[kind] : null
  return (
    <View style={[styles.bubble, isMine ? styles.mine : styles.theirs]}>
      <AppText style={[styles.from, isMine && styles.fromMe]}>
        {t(isMine ? 'account.thread.you' : 'account.thread.fromTavik')}
      </AppText>
      {decision ? (
        <AppText style={[styles.decision, { color: decision.color }]}>{t(decision.text)}</AppText>
      ) : null}
      {body ? <WrittenText style={styles.body}>{body}</WrittenText> : null}
    </View>
  )
}

function Reply({ take, running, run }: PartProps) {
  const [text, setText] = useState('')
  const [focused, setFocused] = useState(false)
  const isWritten = text.trim().length >= REPLY_MIN

  const send = () =>
    run('reply', async () => {
      const say = sessionToast()
      const words = text.trim()
      try {
        // An earlier try may have arrived, and only its answer been lost.
        const known = readAbroadThread(await api.abroadThread())
        const last = known.messages.at(-1)
        const isThere = last?.from === 'applicant' && last.body === words
        take(isThere ? known : await api.abroadReply(words))
        setText('')
        say(t('account.thread.sent'), '✅')
      } catch (failure) {
        say(formErrorText(failure))
      }
    })

  return (
    <View>
      <AuthField tall focused={focused} icon={<Icon name="edit" size={18} color={colors.textMuted} />}>
        <TextInput
          multiline
          value={text}
          onChangeText={setText}
          onFocus={() => setFocused(true)}
          onBlur={() => setFocused(false)}
          maxLength={LIMITS.abroadReply}
          placeholder={t('account.thread.replyPh')}
          placeholderTextColor={colors.textMuted}
          accessibilityLabel={t('account.thread.replyPh')}
          style={[authStyles.input, authStyles.lines, dirStyle(fieldDir(text))]}
        />
      </AuthField>
      <AuthButton
        label={t('account.thread.send')}
        icon={<Icon name="send" size={18} color={authColors.onButton} />}
        busy={running === 'reply'}
        disabled={!isWritten || running !== null}
        onPress={send}
      />
    </View>
  )
}

const styles = StyleSheet.create({
  thread: { gap: 16 },
  fill: { flex: 1, minWidth: 0 },
  address: { alignItems: 'center', gap: 12 },
  addressLabel: { marginBottom: 8 },
  email: { ...textStyles.body, fontFamily: fonts.medium, color: colors.textPrimary },
  emailRight: { textAlign: 'right' },
  change: { flexDirection: 'row', alignItems: 'center', gap: 5 },
  changeText: { ...textStyles.note, fontFamily: fonts.medium, color: colors.textSecondary },
  editor: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  editorButton: {
    width: 40,
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 13,
    backgroundColor: whiteA(0.06),
  },
  messages: {
    gap: 8,
    padding: 10,
    borderRadius: 16,
    borderWidth: 1,
    borderColor: authColors.fieldEdge,
    backgroundColor: authColors.field,
  },
  bubble: { maxWidth: '88%', gap: 2, paddingHorizontal: 12, paddingVertical: 8, borderRadius: 14 },
  mine: { alignSelf: 'flex-end', backgroundColor: accentA(0.12) },
  theirs: { alignSelf: 'flex-start', backgroundColor: whiteA(0.07) },
  from: { ...textStyles.hint, fontFamily: fonts.semibold, color: colors.textMuted },
  fromMe: { color: colors.accent },
  decision: { ...textStyles.note, fontFamily: fonts.semibold },
  body: { ...textStyles.note, color: colors.textPrimary },
})
