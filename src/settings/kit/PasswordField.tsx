import type { ComponentProps } from 'react'
import { StyleSheet, View } from 'react-native'
import { PasswordInput } from '@/auth/PasswordInput'
import { colors } from '@/ui/theme'

/** A password in the cards of settings. */
export function PasswordField(props: Omit<ComponentProps<typeof PasswordInput>, 'variant'>) {
  return (
    <View style={styles.box}>
      <PasswordInput {...props} variant="box" style={styles.input} />
    </View>
  )
}

const styles = StyleSheet.create({
  box: {
    height: 46,
    justifyContent: 'center',
    borderWidth: 1,
    borderColor: colors.border,
    borderRadius: 12,
    backgroundColor: colors.bgPrimary,
  },
  input: { paddingHorizontal: 14 },
})
