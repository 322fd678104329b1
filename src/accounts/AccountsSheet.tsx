import { usePathname } from 'expo-router'
import { useEffect, useRef } from 'react'
import { StyleSheet, View } from 'react-native'
import { useAccounts } from '@/core/session/useAccounts'
import { t } from '@/i18n/text'
import { useChat } from '@/messaging/chats/chatStore'
import { haptic } from '@/ui/haptics'
import { Sheet, SheetTitle } from '@/ui/layers/Sheet'
import { colors } from '@/ui/theme'
import { AccountRow, AddAccountRow } from './AccountRow'
import { requestAddAccount, requestSwitch } from './accountSwitching'

const close = () => useAccounts.setState({ sheetOpen: false })

export function openAccountsSheet(): void {
  useAccounts.setState({ sheetOpen: true })
}

/** The chosen step waits until the sheet is gone, so that the cover does not cut it off. */
export function AccountsSheet() {
  const visible = useAccounts((state) => state.sheetOpen)
  const list = useAccounts((state) => state.list)
  const activeId = useChat((state) => (state.status === 'signedIn' ? state.user?.id : undefined))
  const chosen = useRef<(() => void) | null>(null)
  const path = usePathname()
  // It stands outside of the screens: whoever answers a call must see the call.
  useEffect(close, [path])

  const choose = (step: () => void) => {
    chosen.current = step
    close()
  }
  const closed = () => {
    const step = chosen.current
    chosen.current = null
    step?.()
  }

  return (
    <Sheet visible={visible} onClose={close} onClosed={closed}>
      <SheetTitle text={t('accounts.title')} />
      <View style={styles.group}>
        {list.map((account) => {
          const active = account.id === activeId
          const press = () => {
            haptic('select')
            choose(() => void requestSwitch(account.id))
          }
          return (
            <AccountRow key={account.id} account={account} active={active} onPress={active ? close : press} />
          )
        })}
        <AddAccountRow count={list.length} onPress={() => choose(() => void requestAddAccount())} />
      </View>
    </Sheet>
  )
}

const styles = StyleSheet.create({
  group: { marginHorizontal: 12, borderRadius: 16, overflow: 'hidden', backgroundColor: colors.bgTertiary },
})
