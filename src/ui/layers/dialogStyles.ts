import { StyleSheet } from 'react-native'
import { colors, fonts, shadows, textStyles } from '@/ui/theme'

/** The look that every dialog card shares. */
export const dialogStyles = StyleSheet.create({
  card: {
    width: '100%',
    maxWidth: 380,
    alignSelf: 'center',
    padding: 20,
    borderRadius: 20,
    borderWidth: 1,
    borderColor: colors.border,
    backgroundColor: colors.bgSecondary,
    boxShadow: shadows.dialog,
  },
  title: { ...textStyles.title, color: colors.textHeading, textAlign: 'center' },
  message: { ...textStyles.body, marginTop: 8, color: colors.textSecondary, textAlign: 'center' },
  buttons: { flexDirection: 'row', gap: 10, marginTop: 20 },
  button: {
    flex: 1,
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 4,
    borderRadius: 12,
    backgroundColor: colors.bgTertiary,
  },
  buttonText: { ...textStyles.label, fontFamily: fonts.semibold, color: colors.textPrimary },
  accent: { backgroundColor: colors.accent },
  onAccent: { color: colors.bgPrimary },
})
