import { StyleSheet } from 'react-native'
import { langDir } from '@/i18n/direction'

const styles = StyleSheet.create({
  ltr: { flexDirection: 'row' },
  rtl: { flexDirection: 'row-reverse' },
})

/** Puts the parts of a row in the order in which the language is read. */
export const readingRow = () => styles[langDir()]
