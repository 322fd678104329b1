import { type ReactElement, useCallback, useState } from 'react'
import type { GestureResponderEvent } from 'react-native'
import { isolate } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { useContacts } from '@/messaging/people/contactsStore'
import { ConfirmDialog } from '@/ui/layers/ConfirmDialog'
import { useOpenScreen } from '@/ui/openGates'
import { anchorFromEvent } from '@/ui/popover/anchor'
import { menuIcon } from '@/ui/popover/menuIcon'
import { openPopover } from '@/ui/popover/Popover'
import { tellOutcome } from '@/ui/toast/tellOutcome'
import type { ShownContact } from './contactItemRules'

interface ContactMenu {
  openEdit: (contactId?: number) => void
  openMenu: (person: ShownContact, event: GestureResponderEvent) => void
  /** Asks before a contact is deleted. */
  dialog: ReactElement
}

/** What can be done with a saved contact. */
export function useContactMenu(): ContactMenu {
  const openScreen = useOpenScreen()
  const [leaving, setLeaving] = useState<ShownContact | null>(null)

  const openEdit = useCallback(
    (contactId?: number) => {
      openScreen({ pathname: '/contact-edit', params: contactId ? { id: String(contactId) } : {} })
    },
    [openScreen],
  )
  const openMenu = useCallback(
    (person: ShownContact, event: GestureResponderEvent) => {
      openPopover({
        anchor: anchorFromEvent(event),
        haptic: 'longPress',
        accessibilityLabel: person.name,
        items: [
          {
            key: 'edit',
            label: t('contacts.edit'),
            icon: menuIcon('edit'),
            onPress: () => openEdit(person.contact.id),
          },
          {
            key: 'delete',
            label: t('contacts.delete'),
            icon: menuIcon('trash'),
            danger: true,
            onPress: () => setLeaving(person),
          },
        ],
      })
    },
    [openEdit],
  )

  const remove = () => {
    setLeaving(null)
    if (!leaving) return
    void tellOutcome(useContacts.getState().remove(leaving.contact), {
      done: t('contacts.deleted'),
      failed: t('common.error'),
    })
  }
  const isFromPhone = leaving?.contact.source === 'phone'
  const dialog = (
    <ConfirmDialog
      visible={leaving !== null}
      danger
      title={t('contacts.deleteTitle', { name: isolate(leaving?.name) })}
      message={t(isFromPhone ? 'contacts.deletePhoneMsg' : 'contacts.deleteMsg')}
      confirmLabel={t('contacts.delete')}
      onConfirm={remove}
      onCancel={() => setLeaving(null)}
    />
  )
  return { openEdit, openMenu, dialog }
}
