import { api } from '@/core/service/api'
import { apiErrorText } from '@/core/service/serverErrorText'
import { t } from '@/i18n/text'
import { tellOutcome } from '@/ui/toast/tellOutcome'
import { BansSheet } from './BansSheet'

interface GroupBansProps {
  conversationId: number
  visible: boolean
  onClose: () => void
}

export function GroupBans({ conversationId, visible, onClose }: GroupBansProps) {
  const load = async () =>
    (await api.groupBans(conversationId)).map(({ id, username, displayName, avatar }) => ({
      id,
      name: displayName || username || '',
      about: username ? `@${username}` : '',
      avatar,
    }))
  const lift = (userId: number) =>
    tellOutcome(api.groupUnban(conversationId, userId), {
      done: t('group.unbannedToast'),
      failed: t('group.unbanFailed'),
    })
  return (
    <BansSheet
      visible={visible}
      onClose={onClose}
      texts={{ title: t('group.banned'), empty: t('group.bannedEmpty'), lift: t('group.unban') }}
      load={load}
      failureText={(failure) => apiErrorText(failure, t('common.error'))}
      lift={lift}
    />
  )
}
