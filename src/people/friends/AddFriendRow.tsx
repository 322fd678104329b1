import { useState } from 'react'
import { StyleSheet, TextInput } from 'react-native'
import { dirStyle } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { BusyButton } from '@/ui/BusyButton'
import { entering, exiting } from '@/ui/motion/layoutMotion'
import { duration, easing } from '@/ui/motion/motion'
import { Moving } from '@/ui/motion/Moving'
import { colors, textStyles } from '@/ui/theme'
import { useBusy } from '@/ui/useBusy'

const IN = { duration: duration.short, easing: easing.outQuint }
const slideIn = entering({ opacity: { from: 0, to: 1, run: IN }, y: { from: -12, to: 0, run: IN } })
const fadeOut = exiting({ opacity: { from: 1, to: 0, run: { duration: 120, easing: easing.accel } } })

/** Asks somebody to be friends. `onSend` gives true when that is done. */
export function AddFriendRow({
  onSend,
  onSent,
}: {
  onSend: (text: string) => Promise<boolean>
  onSent: () => void
}) {
  const [typed, setTyped] = useState('')
  const { busy, run } = useBusy()
  const send = () =>
    run(async () => {
      const isSent = await onSend(typed)
      if (isSent) onSent()
      return isSent
    })
  return (
    <Moving entering={slideIn} exiting={fadeOut} style={styles.row}>
      <TextInput
        value={typed}
        onChangeText={setTyped}
        placeholder={t('friends.usernamePh')}
        accessibilityLabel={t('friends.usernamePh')}
        placeholderTextColor={colors.textMuted}
        cursorColor={colors.accent}
        autoCapitalize="none"
        autoCorrect={false}
        autoFocus
        returnKeyType="send"
        blurOnSubmit={false}
        onSubmitEditing={() => void send()}
        style={[styles.field, dirStyle('ltr')]}
      />
      <BusyButton label={t('common.send')} busy={busy} onPress={() => void send()} style={styles.button} />
    </Moving>
  )
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: 8, marginHorizontal: 14, marginTop: 10 },
  field: {
    ...textStyles.field,
    flex: 1,
    minWidth: 0,
    height: 42,
    paddingVertical: 0,
    paddingHorizontal: 14,
    borderWidth: 1,
    borderColor: colors.border,
    borderRadius: 12,
    backgroundColor: colors.bgSecondary,
    color: colors.textPrimary,
  },
  button: { minHeight: 42, borderRadius: 12 },
})
