import { api } from '@/core/service/api'
import { SERVER_ERRORS } from '@/i18n/codeTexts'
import { t } from '@/i18n/text'
import { usePictureChange } from '@/media/files/usePictureChange'
import { useChannels } from '@/messaging/channels/channelsStore'

export function useServerPicture(serverId: number) {
  return usePictureChange({
    kind: 'server',
    save: async (icon) => {
      await api.editServer(serverId, { icon })
      const { loadServer, loadServers } = useChannels.getState()
      await loadServer(serverId, { quiet: true })
      void loadServers()
    },
    texts: {
      changed: t('srv.manage.iconChanged'),
      removed: t('srv.manage.iconRemoved'),
      failed: t('srv.manage.iconFailed'),
    },
    codes: SERVER_ERRORS,
  })
}
