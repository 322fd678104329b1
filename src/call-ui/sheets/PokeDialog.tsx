import { useEffect, useState } from 'react'
import { StyleSheet } from 'react-native'
import { useCall } from '@/calls/callStore'
import { useName } from '@/core/displayNames'
import type { CallParticipant } from '@/core/protocol'
import { isolate } from '@/i18n/direction'
import { t, tDynamic } from '@/i18n/text'
import { POKE_TEXT_MAX, pokeFailureKey } from '@/messaging/people/pokeRules'
import { sendPoke } from '@/messaging/people/pokes'
import { FormField } from '@/ui/fields/FormField'
import { FormDialog } from '@/ui/layers/FormDialog'
import { useHeld } from '@/ui/motion/usePresence'
import { AppText } from '@/ui/text/AppText'
import { colors, textStyles } from '@/ui/theme'
import { sessionToast } from '@/ui/toast/sessionToast'
import { useLatest } from '@/ui/useLatest'

interface PokeDialogProps {
  /** null while the dialog is closed. */
  person: CallParticipant | null
  onClose: () => void
}

/** A nudge, with a line for the other if one likes. */
export function PokeDialog({ person, onClose }: PokeDialogProps) {
  const [text, setText] = useState('')
  const [error, setError] = useState<string | null>(null)
  const [isSending, setSending] = useState(false)
  const held = useHeld(person, person !== null)
  const name = isolate(useName(held?.userId, held?.name ?? ''))

  const close = useLatest(() => {
    setText('')
    setError(null)
    onClose()
  })
  // Another call has other people.
  useEffect(
    () =>
      useCall.subscribe(({ call }) => {
        if (!call) close()
      }),
    [close],
  )
  const isOpen = useLatest(() => person !== null)
  const send = async () => {
    if (!person || isSending) return
    const say = sessionToast()
    setSending(true)
    setError(null)
    const result = await sendPoke(person.userId, text)
    setSending(false)
    if (result.ok) {
      close()
      say(t('poke.sent', { name }))
    } else if (isOpen()) setError(tDynamic(pokeFailureKey(result), { name }))
  }
  return (
    <FormDialog
      visible={person !== null}
      title={t('poke.title', { name })}
      submitLabel={t('poke.send')}
      submitting={isSending}
      error={error}
      onSubmit={() => void send()}
      onClose={() => !isSending && close()}
    >
      <FormField
        autoFocus
        value={text}
        onChangeText={setText}
        placeholder={t('poke.placeholder')}
        accessibilityLabel={t('poke.placeholder')}
        maxLength={POKE_TEXT_MAX}
        returnKeyType="send"
        onSubmitEditing={() => void send()}
      />
      <AppText style={styles.hint}>{t('poke.hint')}</AppText>
    </FormDialog>
  )
}

const styles = StyleSheet.create({
  hint: { ...textStyles.hint, color: colors.textSecondary },
})
