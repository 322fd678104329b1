import { useState } from 'react'
import { AccountRow, AddAccountRow } from '@/accounts/AccountRow'
import { requestAddAccount, requestSwitch } from '@/accounts/accountSwitching'
import { accountName } from '@/core/session/accountIndex'
import { type AccountSummary, useAccounts } from '@/core/session/useAccounts'
import { t } from '@/i18n/text'
import { useChat } from '@/messaging/chats/chatStore'
import { ConfirmDialog } from '@/ui/layers/ConfirmDialog'
import { SettingsGroup } from '../kit/SettingsGroup'

/** The other accounts of this phone: a press changes to one, a long press signs it out. */
export function AccountsGroup() {
  const accounts = useAccounts((state) => state.list)
  const ownId = useChat((state) => state.user?.id)
  const [leaving, setLeaving] = useState<AccountSummary | null>(null)
  return (
    <SettingsGroup label={t('accounts.title')}>
      {accounts
        .filter(({ id }) => id !== ownId)
        .map((account) => (
          <AccountRow
            key={account.id}
            account={account}
            active={false}
            onPress={() => void requestSwitch(account.id)}
            onLongPress={() => setLeaving(account)}
          />
        ))}
      <AddAccountRow count={accounts.length} onPress={() => void requestAddAccount()} />
      <ConfirmDialog
        visible={leaving !== null}
        danger
        title={t('accounts.removeTitle', { name: leaving ? accountName(leaving) : '' })}
        message={t('accounts.removeBody')}
        confirmLabel={t('accounts.remove')}
        onCancel={() => setLeaving(null)}
        onConfirm={() => {
          setLeaving(null)
          if (leaving) void useChat.getState().removeAccount(leaving.id)
        }}
      />
    </SettingsGroup>
  )
}
