import { type ReactNode } from 'react'
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native'
import { detectDirection, dirStyle } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { ErrorBox } from '@/ui/ErrorBox'
import { FormSubmit } from '@/ui/fields/FormField'
import { PressScale } from '@/ui/motion/PressScale'
import { OneLine } from '@/ui/text/OneLine'
import { colors } from '@/ui/theme'
import { DialogFrame } from './DialogFrame'
import { dialogStyles } from './dialogStyles'

interface FormDialogProps {
  visible: boolean
  title: string
  /** The fields. */
  children: ReactNode
  error?: string | null
  submitLabel: string
  submitting?: boolean
  /** Whether the fields are complete enough. */
  canSubmit?: boolean
  onSubmit: () => void
  onClose: () => void
}

/** A small form over the screen. Its owner holds the fields, the error and the request. */
export function FormDialog(props: FormDialogProps) {
  const { visible, title, children, error, submitLabel, onSubmit, onClose } = props
  const { submitting = false, canSubmit = true } = props
  const blocked = submitting || !canSubmit
  return (
    <DialogFrame
      visible={visible}
      onRequestClose={onClose}
      onBackdropPress={submitting ? undefined : onClose}
      keyboardAvoiding
      padding={20}
    >
      <View style={dialogStyles.card}>
        <Text accessibilityRole="header" style={[dialogStyles.title, dirStyle(detectDirection(title))]}>
          {title}
        </Text>
        <FormSubmit value={blocked ? undefined : onSubmit}>
          <View style={styles.fields}>{children}</View>
        </FormSubmit>
        {error ? <ErrorBox buzzes text={error} style={styles.error} /> : null}
        <View style={dialogStyles.buttons}>
          <PressScale
            accessibilityRole="button"
            disabled={submitting}
            pressedOpacity={0.8}
            onPress={onClose}
            style={dialogStyles.button}
          >
            <OneLine style={dialogStyles.buttonText}>{t('common.cancel')}</OneLine>
          </PressScale>
          <PressScale
            accessibilityRole="button"
            accessibilityLabel={submitLabel}
            aria-busy={submitting}
            disabled={blocked}
            onPress={onSubmit}
            style={[dialogStyles.button, dialogStyles.accent, blocked && styles.blocked]}
          >
            {submitting ? (
              <ActivityIndicator color={colors.bgPrimary} />
            ) : (
              <OneLine style={[dialogStyles.buttonText, dialogStyles.onAccent]}>{submitLabel}</OneLine>
            )}
          </PressScale>
        </View>
      </View>
    </DialogFrame>
  )
}

const styles = StyleSheet.create({
  fields: { gap: 12, marginTop: 16 },
  blocked: { opacity: 0.5 },
  error: { marginTop: 12 },
})
