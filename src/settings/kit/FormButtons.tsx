import { StyleSheet, View } from 'react-native'
import { t } from '@/i18n/text'
import { BusyButton } from '@/ui/BusyButton'
import { readingRow } from '@/ui/text/readingRow'

interface FormButtonsProps {
  label: string
  onSend: () => void
  onCancel: () => void
  busy: boolean
  disabled: boolean
}

/** The end of a form that is sent or left. */
export const FormButtons = ({ label, onSend, onCancel, busy, disabled }: FormButtonsProps) => (
  <View style={[readingRow(), styles.buttons]}>
    <BusyButton
      look="quiet"
      label={t('common.cancel')}
      disabled={busy}
      onPress={onCancel}
      style={styles.cancel}
    />
    <BusyButton label={label} busy={busy} disabled={disabled} onPress={onSend} style={styles.send} />
  </View>
)

const styles = StyleSheet.create({
  buttons: { gap: 10 },
  cancel: { flex: 2 },
  send: { flex: 3 },
})
