import { useCallback, useEffect, useState } from 'react'
import { sessionGuard } from '@/core/session/sessionGuard'
import { t } from '@/i18n/text'
import { useChat } from '@/messaging/chats/chatStore'
import { syncSwitchShown } from '@/messaging/people/contactsIntroRules'
import { useContacts } from '@/messaging/people/contactsStore'
import { askPermission, permissionState } from '@/messaging/people/phoneBookSync'
import { foreground } from '@/platform/device/foreground'
import { Toggle } from '@/ui/fields/Toggle'
import { ConfirmDialog } from '@/ui/layers/ConfirmDialog'
import { sessionToast } from '@/ui/toast/sessionToast'
import { toast } from '@/ui/toast/toast'
import { useBusy } from '@/ui/useBusy'
import { ChoiceItem } from '../kit/ChoiceItem'
import { SettingsGroup } from '../kit/SettingsGroup'
import { SettingsItem } from '../kit/SettingsItem'
import { saveProfileSetting } from '../saveProfileSetting'

/** Asks for the phone book when it has to. */
async function mayRead(isCurrent: () => boolean): Promise<boolean> {
  let permission = await permissionState()
  if (permission !== 'granted' && permission !== 'blocked') permission = await askPermission()
  if (!isCurrent()) return false
  useContacts.setState({ permission })
  if (permission === 'blocked') toast(t('contacts.permBlocked'))
  return permission === 'granted'
}

function SyncItem() {
  const isOn = useContacts(syncSwitchShown)
  const { busy, run } = useBusy()

  const change = (on: boolean) =>
    run(async () => {
      const isCurrent = sessionGuard()
      const isAllowed = !on || (await mayRead(isCurrent))
      if (!isAllowed || !isCurrent()) return
      const isDone = await useContacts.getState().setSyncOn(on)
      if (!isDone && isCurrent()) toast(t(on ? 'contacts.syncFailed' : 'settings.error'))
    })

  return (
    <SettingsItem
      icon="device"
      label={t('contacts.syncDevice')}
      checked={isOn}
      disabled={busy}
      right={<Toggle on={isOn} />}
      onPress={() => void change(!isOn)}
    />
  )
}

function DeleteAllItem() {
  const [isAsking, setAsking] = useState(false)
  async function deleteAll(): Promise<void> {
    const say = sessionToast()
    setAsking(false)
    const isDone = await useContacts.getState().removeAll()
    say(t(isDone ? 'contacts.deleteAllDone' : 'settings.error'))
  }
  return (
    <>
      <SettingsItem
        last
        danger
        icon="trash"
        label={t('contacts.deleteAll')}
        onPress={() => setAsking(true)}
      />
      <ConfirmDialog
        visible={isAsking}
        danger
        title={t('contacts.deleteAllTitle')}
        message={t('contacts.deleteAllMsg')}
        confirmLabel={t('contacts.deleteAllBtn')}
        onCancel={() => setAsking(false)}
        onConfirm={() => void deleteAll()}
      />
    </>
  )
}

export function ContactsGroup() {
  const isOffered = useContacts((state) => state.available)
  const findable = useChat((state) => state.user?.findByPhone || 'everyone')
  const readPermission = useCallback(() => {
    const isCurrent = sessionGuard()
    permissionState().then(
      (permission) => isCurrent() && useContacts.setState({ permission }),
      () => {},
    )
  }, [])
  useEffect(() => {
    readPermission()
    return foreground.listen((isActive) => isActive && readPermission())
  }, [readPermission])

  if (!isOffered) return null
  return (
    <SettingsGroup label={t('contacts.title')}>
      <ChoiceItem
        icon="search"
        label={t('contacts.findMe')}
        description={t('contacts.findMeDesc')}
        choices={[
          { value: 'everyone', label: t('contacts.findEveryone') },
          { value: 'contacts', label: t('contacts.findContacts') },
          { value: 'nobody', label: t('contacts.findNobody') },
        ]}
        value={findable}
        onPick={(value) => void saveProfileSetting('findByPhone', value)}
      />
      <SyncItem />
      <DeleteAllItem />
    </SettingsGroup>
  )
}
