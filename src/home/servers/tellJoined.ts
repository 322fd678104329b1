import { isolate } from '@/i18n/direction'
import { t } from '@/i18n/text'
import type { JoinedServer } from '@/messaging/channels/channelsState'
import { toast } from '@/ui/toast/toast'

export function tellJoined({ name, alreadyMember }: JoinedServer): void {
  toast(alreadyMember ? t('srv.alreadyMember') : t('srv.joined', { name: isolate(name) }), '✅')
}
