import { type ReactNode, useState } from 'react'
import type { TextInputProps } from 'react-native'
import { dirStyle } from '@/i18n/direction'
import { Icon } from '@/ui/Icon'
import type { IconName } from '@/ui/iconPaths'
import { colors } from '@/ui/theme'
import { AuthField, AuthLabel } from './AuthField'
import { authStyles } from './authStyles'

interface AuthRowProps {
  label: string
  icon: IconName
  value: string
  /** The first row of its form. */
  first?: boolean
  /** Draws the input with what it is given. */
  children: (input: TextInputProps) => ReactNode
}

/** A labelled input of a sign-in form. */
export function AuthRow({ label, icon, value, first, children }: AuthRowProps) {
  const [focused, setFocused] = useState(false)
  return (
    <>
      <AuthLabel first={first} icon={<Icon name={icon} size={15} color={colors.textSecondary} />}>
        {label}
      </AuthLabel>
      <AuthField
        focused={focused}
        caret={value.length}
        icon={<Icon name={icon} size={18} color={colors.textMuted} />}
      >
        {children({
          value,
          onFocus: () => setFocused(true),
          onBlur: () => setFocused(false),
          placeholderTextColor: colors.textMuted,
          accessibilityLabel: label,
          style: [authStyles.input, dirStyle('ltr')],
        })}
      </AuthField>
    </>
  )
}
