import type { ReactNode } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import { detectDirection, dirStyle } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { PressScale } from '@/ui/motion/PressScale'
import { OneLine } from '@/ui/text/OneLine'
import { colors } from '@/ui/theme'
import { DialogFrame } from './DialogFrame'
import { dialogStyles } from './dialogStyles'

interface ConfirmDialogProps {
  visible: boolean
  title: string
  message?: string
  confirmLabel: string
  cancelLabel?: string
  /** For what cannot be taken back. */
  danger?: boolean
  onConfirm: () => void
  onCancel: () => void
  /** Between the message and the buttons. */
  children?: ReactNode
}

/** A question with two answers. Neither hides the dialog; its owner does. */
export function ConfirmDialog(props: ConfirmDialogProps) {
  const { visible, title, message, confirmLabel, cancelLabel, danger, onConfirm, onCancel, children } = props
  return (
    <DialogFrame visible={visible} onRequestClose={onCancel} onBackdropPress={onCancel}>
      <View style={dialogStyles.card}>
        <Text accessibilityRole="header" style={[dialogStyles.title, dirStyle(detectDirection(title))]}>
          {title}
        </Text>
        {message ? (
          <Text style={[dialogStyles.message, dirStyle(detectDirection(message))]}>{message}</Text>
        ) : null}
        {children}
        <View style={dialogStyles.buttons}>
          <PressScale
            accessibilityRole="button"
            pressedOpacity={0.8}
            onPress={onCancel}
            style={dialogStyles.button}
          >
            <OneLine style={dialogStyles.buttonText}>{cancelLabel ?? t('toast.cancel')}</OneLine>
          </PressScale>
          <PressScale
            accessibilityRole="button"
            pressedOpacity={0.85}
            onPress={onConfirm}
            style={[dialogStyles.button, danger ? styles.danger : dialogStyles.accent]}
          >
            <OneLine style={[dialogStyles.buttonText, danger ? styles.onDanger : dialogStyles.onAccent]}>
              {confirmLabel}
            </OneLine>
          </PressScale>
        </View>
      </View>
    </DialogFrame>
  )
}

const styles = StyleSheet.create({
  danger: { backgroundColor: colors.danger },
  onDanger: { color: colors.textHeading },
})
