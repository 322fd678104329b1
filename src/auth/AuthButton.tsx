import type { ReactNode } from 'react'
import { ActivityIndicator, Pressable, StyleSheet, Text, View } from 'react-native'
import { t } from '@/i18n/text'
import { gradientFill } from '@/platform/views/gradient'
import { Icon } from '@/ui/Icon'
import { AppText } from '@/ui/text/AppText'
import { accentA, colors, fonts, ofSize, textStyles } from '@/ui/theme'
import { authColors, authGradients } from './authColors'

interface AuthButtonProps {
  label: string
  icon?: ReactNode
  onPress: () => void
  busy?: boolean
  disabled?: boolean
}

export function AuthButton({ label, icon, onPress, busy = false, disabled = false }: AuthButtonProps) {
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      aria-busy={busy}
      disabled={busy || disabled}
      onPress={onPress}
      style={({ pressed }) => [
        styles.button,
        gradientFill(authGradients.button),
        disabled && !busy && styles.disabled,
        (pressed || busy) && styles.pressed,
      ]}
    >
      {busy ? (
        <ActivityIndicator color={authColors.onButton} />
      ) : (
        <View style={styles.content}>
          <Text numberOfLines={2} adjustsFontSizeToFit minimumFontScale={0.75} style={styles.label}>
            {label}
          </Text>
          {icon}
        </View>
      )}
    </Pressable>
  )
}

interface AuthLinkProps {
  label: string
  icon?: ReactNode
  onPress: () => void
  color?: string
  disabled?: boolean
}

export function AuthLink({ label, icon, onPress, color = colors.textSecondary, disabled }: AuthLinkProps) {
  return (
    <Pressable
      accessibilityRole="button"
      disabled={disabled}
      hitSlop={8}
      onPress={onPress}
      style={({ pressed }) => [styles.link, pressed && styles.linkPressed]}
    >
      <AppText style={[styles.linkText, { color }]}>
        {icon ? (
          <>
            <View style={styles.linkIcon}>{icon}</View>
            {'  '}
          </>
        ) : null}
        {label}
      </AppText>
    </Pressable>
  )
}

/** Leaves an account that is held at a gate. */
export function AuthSignOut({ onPress }: { onPress: () => void }) {
  return (
    <Pressable
      accessibilityRole="button"
      onPress={onPress}
      style={({ pressed }) => [styles.signOut, pressed && styles.signOutPressed]}
    >
      <Icon name="logout" size={15} color={colors.accent} />
      <AppText style={styles.signOutText}>{t('auth.signOut')}</AppText>
    </Pressable>
  )
}

const styles = StyleSheet.create({
  button: {
    height: 54,
    marginTop: 22,
    paddingHorizontal: 16,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 16,
    boxShadow: `0 8px 24px ${accentA(0.28)}`,
  },
  disabled: { opacity: 0.55 },
  pressed: { opacity: 0.9, transform: [{ scale: 0.99 }] },
  content: {
    maxWidth: '100%',
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 10,
  },
  label: {
    fontFamily: fonts.extrabold,
    ...ofSize(17),
    // Two lines have room within the button.
    lineHeight: 22,
    flexShrink: 1,
    color: authColors.onButton,
    textAlign: 'center',
  },
  link: { paddingVertical: 8 },
  linkPressed: { opacity: 0.7 },
  linkText: { fontFamily: fonts.medium, ...ofSize(12.5), textAlign: 'center' },
  linkIcon: { transform: [{ translateY: 2 }] },
  signOut: {
    flexDirection: 'row',
    alignItems: 'center',
    alignSelf: 'center',
    gap: 8,
    minHeight: 40,
    marginTop: 20,
    paddingHorizontal: 16,
    borderRadius: 12,
  },
  signOutPressed: { backgroundColor: colors.bgHover },
  signOutText: { ...textStyles.note, fontFamily: fonts.semibold, color: colors.accent },
})
