import { StyleSheet } from 'react-native'
import { colors } from '@/ui/theme'

export const fieldLook = StyleSheet.create({
  bad: { borderWidth: 1, borderColor: colors.danger },
})
