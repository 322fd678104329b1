import { type ReactNode, useContext, useEffect, useId, useMemo, useRef } from 'react'
import { StyleSheet, View } from 'react-native'
import { AuthFieldContext, AuthLayoutTickContext, AuthMascotContext } from '@/auth/mascot/mascotController'
import { FIELD_ICON_W, FIELD_PAD } from '@/auth/mascot/mascotRules'
import { dirStyle, langDir } from '@/i18n/direction'
import { useLang } from '@/i18n/language'
import { measureAnchor } from '@/ui/popover/anchor'
import { OneLine } from '@/ui/text/OneLine'
import { readingRow } from '@/ui/text/readingRow'
import { colors, fonts, textStyles } from '@/ui/theme'
import { useLatest } from '@/ui/useLatest'
import { authColors } from './authColors'
import { AuthFocusContext } from './useAuthKeyboard'

interface AuthFieldProps {
  icon?: ReactNode
  children: ReactNode
  focused: boolean
  /** Characters in the input. */
  caret?: number
  /** Room for several lines. */
  tall?: boolean
}

/** An input row of a sign-in form; tells the cat where to look. */
export function AuthField({ icon, children, focused, caret = 0, tall = false }: AuthFieldProps) {
  const id = useId()
  const controller = useContext(AuthMascotContext)
  const tick = useContext(AuthLayoutTickContext)
  const focus = useContext(AuthFocusContext)
  const box = useRef<View>(null)
  const iconLeft = useLang() === 'en'

  const reportBox = useLatest(async () => {
    const rect = await measureAnchor(box.current)
    if (rect && rect.width > 0) controller?.setRect(id, rect)
  })

  useEffect(() => {
    controller?.setCaret(id, caret)
  }, [controller, id, caret])

  useEffect(() => {
    if (!focused) {
      controller?.blur(id)
      return
    }
    controller?.focus(id, iconLeft)
    void reportBox()
  }, [controller, id, focused, iconLeft, reportBox])

  useEffect(() => {
    if (tick !== 0 && focused) void reportBox()
    // Only a new tick tells that the boxes have moved.
    // eslint-disable-next-line react-hooks/exhaustive-deps
  }, [tick])

  useEffect(() => {
    if (!focused) return
    const view = box.current
    focus?.focusField(view)
    return () => focus?.blurField(view)
  }, [focus, focused])

  useEffect(() => () => controller?.remove(id), [controller, id])

  const field = useMemo(() => (controller ? { controller, id } : null), [controller, id])
  return (
    <AuthFieldContext.Provider value={field}>
      <View
        ref={box}
        collapsable={false}
        style={[
          styles.field,
          iconLeft ? styles.iconLeft : styles.iconRight,
          tall && styles.tall,
          focused && styles.focused,
        ]}
      >
        {children}
        <View style={icon ? [styles.icon, tall && styles.topIcon] : styles.noIcon}>{icon}</View>
      </View>
    </AuthFieldContext.Provider>
  )
}

interface AuthLabelProps {
  icon?: ReactNode
  children: string
  /** The first row of its form. */
  first?: boolean
}

export function AuthLabel({ icon, children, first = false }: AuthLabelProps) {
  return (
    <View style={[styles.label, readingRow(), !first && styles.apart]}>
      {icon}
      <OneLine style={[styles.labelText, dirStyle(langDir())]}>{children}</OneLine>
    </View>
  )
}

const styles = StyleSheet.create({
  field: {
    height: 54,
    alignItems: 'center',
    borderRadius: 16,
    borderWidth: 1,
    borderColor: authColors.fieldEdge,
    backgroundColor: authColors.field,
  },
  tall: { height: 96, alignItems: 'stretch' },
  iconLeft: { flexDirection: 'row-reverse', paddingRight: FIELD_PAD },
  iconRight: { flexDirection: 'row', paddingLeft: FIELD_PAD },
  focused: { borderColor: authColors.fieldEdgeActive, backgroundColor: authColors.fieldActive },
  icon: { width: FIELD_ICON_W, alignItems: 'center' },
  noIcon: { width: FIELD_PAD },
  topIcon: { paddingTop: 15 },
  label: { alignItems: 'center', gap: 6, marginBottom: 8 },
  apart: { marginTop: 16 },
  labelText: { ...textStyles.note, fontFamily: fonts.semibold, flexShrink: 1, color: colors.textSecondary },
})
