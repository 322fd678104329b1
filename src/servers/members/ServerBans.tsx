import { api } from '@/core/service/api'
import { apiErrorText } from '@/core/service/serverErrorText'
import { BansSheet } from '@/groups/BansSheet'
import { SERVER_ERRORS } from '@/i18n/codeTexts'
import { t } from '@/i18n/text'
import { tellOutcome } from '@/ui/toast/tellOutcome'

/** The rows are all drawn. */
const SHOWN = 50

interface ServerBansProps {
  serverId: number
  visible: boolean
  onClose: () => void
}

export function ServerBans({ serverId, visible, onClose }: ServerBansProps) {
  const load = async () =>
    (await api.serverBans(serverId)).map(({ userId, username, displayName, avatar, reason }) => ({
      id: userId,
      name: displayName || username,
      about: reason || `@${username}`,
      avatar,
    }))
  const lift = (userId: number) =>
    tellOutcome(api.serverUnban(serverId, userId), {
      done: t('srv.manage.unbanned'),
      failed: t('srv.error'),
      codes: SERVER_ERRORS,
    })
  return (
    <BansSheet
      visible={visible}
      onClose={onClose}
      texts={{
        title: t('srv.manage.bans'),
        empty: t('srv.manage.bansEmpty'),
        lift: t('srv.manage.unban'),
      }}
      load={load}
      most={SHOWN}
      failureText={(failure) => apiErrorText(failure, t('srv.error'), SERVER_ERRORS)}
      lift={lift}
    />
  )
}
