import { StyleSheet } from 'react-native'
import { colors, fonts, shadows } from '@/ui/theme'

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
  title: {
    color: colors.textHeading,
    fontFamily: fonts.bold,
    fontSize: 18,
    lineHeight: 28,
    textAlign: 'center',
  },
  message: {
    marginTop: 8,
    color: colors.textSecondary,
    fontFamily: fonts.regular,
    fontSize: 14.5,
    lineHeight: 24,
    textAlign: 'center',
  },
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
  buttonText: { color: colors.textPrimary, fontFamily: fonts.semibold, fontSize: 14.5 },
  accent: { backgroundColor: colors.accent },
  onAccent: { color: colors.bgPrimary },
})
