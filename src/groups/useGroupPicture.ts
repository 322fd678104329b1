import { api } from '@/core/service/api'
import { t } from '@/i18n/text'
import { usePictureChange } from '@/media/files/usePictureChange'
import { useChat } from '@/messaging/chats/chatStore'
import type { HeldInfo } from './useChatInfo'

export function useGroupPicture(id: number, edit: HeldInfo['edit']) {
  return usePictureChange({
    kind: 'group',
    save: async (url) => {
      const { avatar } = await api.editGroup(id, { avatar: url })
      edit({ avatar })
      void useChat.getState().fetchConversations()
    },
    texts: {
      changed: t('group.pictureChanged'),
      removed: t('group.pictureRemoved'),
      failed: t('group.pictureFailed'),
    },
  })
}
