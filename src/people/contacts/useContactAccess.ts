import { useFocusEffect } from 'expo-router'
import { useCallback, useRef } from 'react'
import { sessionGuard } from '@/core/session/sessionGuard'
import { t } from '@/i18n/text'
import { useContacts } from '@/messaging/people/contactsStore'
import { askPermission, permissionState } from '@/messaging/people/phoneBookSync'
import { foreground } from '@/platform/device/foreground'
import { links } from '@/platform/otherApps/links'
import { toast } from '@/ui/toast/toast'
import { useBusy } from '@/ui/useBusy'

function syncAll(): void {
  const { agree, syncNow } = useContacts.getState()
  agree()
  void syncNow({ force: true, full: true })
}

/** The ways to let the app see the phone's contacts. */
export function useContactAccess() {
  const wentToSettings = useRef(false)
  const { busy: turningOn, run } = useBusy()

  const allow = async () => {
    const { permission } = useContacts.getState()
    if (permission === 'blocked') {
      wentToSettings.current = true
      links.openAppSettings().catch(() => {})
      return
    }
    const isCurrent = sessionGuard()
    const answer = permission === 'granted' ? permission : await askPermission()
    // Whoever is signed in by now has agreed to nothing.
    if (!isCurrent()) return
    useContacts.setState({ permission: answer })
    if (answer === 'granted') syncAll()
  }

  const turnOn = () =>
    run(async () => {
      const isCurrent = sessionGuard()
      const isOn = await useContacts.getState().setSyncOn(true)
      if (!isOn && isCurrent()) toast(t('contacts.syncFailed'))
    })

  useFocusEffect(
    useCallback(() => {
      const readAgain = async () => {
        const isCurrent = sessionGuard()
        const before = useContacts.getState().permission
        const permission = await permissionState()
        if (!isCurrent() || permission === before) return
        useContacts.setState({ permission })
        if (permission !== 'granted') return
        if (!useContacts.getState().consented && !wentToSettings.current) return
        wentToSettings.current = false
        syncAll()
      }
      void readAgain()
      return foreground.listen((isActive) => {
        if (isActive) void readAgain()
      })
    }, []),
  )
  return { allow: () => void allow(), turnOn: () => void turnOn(), turningOn }
}
