import { type ReactElement, useCallback, useState } from 'react'
import type { GestureResponderEvent } from 'react-native'
import type { Channel, ServerDetail, ServerSection, VoicePerson } from '@/core/protocol'
import { api } from '@/core/service/api'
import { SERVER_ERRORS } from '@/i18n/codeTexts'
import { channelTag, isolate } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { useChannels } from '@/messaging/channels/channelsStore'
import { can, P } from '@/messaging/channels/permissionRules'
import { voiceName } from '@/messaging/channels/serverRecords'
import { useChat } from '@/messaging/chats/chatStore'
import { ConfirmDialog } from '@/ui/layers/ConfirmDialog'
import { anchorFromEvent } from '@/ui/popover/anchor'
import { menuIcon } from '@/ui/popover/menuIcon'
import { openPopover } from '@/ui/popover/Popover'
import type { PopoverItem } from '@/ui/popover/popoverTypes'
import { tellOutcome } from '@/ui/toast/tellOutcome'
import { useLatest } from '@/ui/useLatest'
import { inOrder } from './channelListRules'
import { type LayoutForm, LayoutFormDialog } from './LayoutFormDialog'
import { removalItems } from './moderation/removalItems'
import { voiceModItems } from './moderation/voiceModItems'
import { type Removal, RemovalDialog } from './RemovalDialog'
import { disconnectFromVoice, moveInVoice } from './voiceMoves'

const MENU_WIDTH = 236
const PERSON_MENU_WIDTH = 244

type Deletion = { kind: 'channel'; channel: Channel } | { kind: 'section'; section: ServerSection }

interface ChannelManage {
  /** The user may manage channels. */
  canManage: boolean
  channelMenu: (channel: Channel, event: GestureResponderEvent) => void
  sectionMenu: (section: ServerSection, event: GestureResponderEvent) => void
  /** Opens nothing when there is nothing that the user may do to them. */
  personMenu: (person: VoicePerson, channel: Channel, event: GestureResponderEvent) => void
  newSection: () => void
  /** To be placed in the screen. */
  dialogs: ReactElement
}

const reload = (serverId: number) => void useChannels.getState().loadServer(serverId, { quiet: true })

/** The menus of a server's channels, categories and people in voice, with the questions behind them. */
export function useChannelManage(
  serverId: number,
  detail: ServerDetail | undefined,
  { onNewChannel }: { onNewChannel: (sectionId: number) => void },
): ChannelManage {
  const [form, setForm] = useState<LayoutForm | null>(null)
  const [deletion, setDeletion] = useState<Deletion | null>(null)
  const [removal, setRemoval] = useState<Removal | null>(null)
  const canManage = can(detail, P.MANAGE_CHANNELS)

  const open = (event: GestureResponderEvent, items: PopoverItem[], width: number) =>
    openPopover({ anchor: anchorFromEvent(event), items, width, haptic: 'longPress' })

  const channelMenu = useLatest((channel: Channel, event: GestureResponderEvent) => {
    if (!canManage || !detail) return
    const places = moveItems(serverId, detail, channel)
    const title = t('srv.manage.moveToCategory')
    const items: PopoverItem[] = [
      {
        key: 'edit',
        label: t('srv.manage.editChannel'),
        icon: menuIcon('edit'),
        onPress: () => setForm({ kind: 'channel', channel }),
      },
      ...(places.length
        ? [
            {
              key: 'move',
              label: title,
              icon: menuIcon('folder'),
              submenu: { key: 'move', title, items: places },
            },
          ]
        : []),
      {
        key: 'delete',
        label: t('srv.manage.deleteChannel'),
        icon: menuIcon('trash'),
        danger: true,
        onPress: () => setDeletion({ kind: 'channel', channel }),
      },
    ]
    open(event, items, MENU_WIDTH)
  })

  const sectionMenu = useLatest((section: ServerSection, event: GestureResponderEvent) => {
    if (!canManage) return
    const items: PopoverItem[] = [
      {
        key: 'new',
        label: t('srv.manage.newChannelHere'),
        icon: menuIcon('plus'),
        onPress: () => onNewChannel(section.id),
      },
      {
        key: 'rename',
        label: t('srv.manage.renameCategory'),
        icon: menuIcon('edit'),
        onPress: () => setForm({ kind: 'section', section }),
      },
      {
        key: 'delete',
        label: t('srv.manage.deleteCategory'),
        icon: menuIcon('trash'),
        danger: true,
        onPress: () => setDeletion({ kind: 'section', section }),
      },
    ]
    open(event, items, MENU_WIDTH)
  })

  const personMenu = useLatest((person: VoicePerson, channel: Channel, event: GestureResponderEvent) => {
    const items = personItems(serverId, detail, person, channel, setRemoval)
    if (items.length) open(event, items, PERSON_MENU_WIDTH)
  })

  return {
    canManage,
    channelMenu,
    sectionMenu,
    personMenu,
    newSection: useCallback(() => setForm({ kind: 'newSection' }), []),
    dialogs: (
      <>
        <LayoutFormDialog serverId={serverId} form={form} onClose={() => setForm(null)} />
        <DeleteDialog serverId={serverId} deletion={deletion} onClose={() => setDeletion(null)} />
        <RemovalDialog serverId={serverId} removal={removal} onClose={() => setRemoval(null)} />
      </>
    ),
  }
}

/** The categories that a channel can go to. */
function moveItems(serverId: number, detail: ServerDetail, channel: Channel): PopoverItem[] {
  const moveTo = async (sectionId: number | null) => {
    const isDone = await tellOutcome(api.editChannel(serverId, channel.id, { sectionId }), {
      done: t('srv.manage.moved'),
      failed: t('srv.error'),
      codes: SERVER_ERRORS,
    })
    if (isDone) reload(serverId)
  }
  const others = inOrder(detail.sections).filter(({ id }) => id !== channel.sectionId)
  return [
    ...others.map(({ id, name }) => ({
      key: `s${id}`,
      label: name,
      lines: 1,
      onPress: () => void moveTo(id),
    })),
    ...(channel.sectionId === null
      ? []
      : [{ key: 'none', label: t('srv.manage.noCategory'), onPress: () => void moveTo(null) }]),
  ]
}

/** What the user may do to somebody in a voice channel. */
function personItems(
  serverId: number,
  detail: ServerDetail | undefined,
  person: VoicePerson,
  channel: Channel,
  onRemove: (removal: Removal) => void,
): PopoverItem[] {
  const myId = useChat.getState().user?.id
  const { userId } = person
  if (!myId || !detail || userId === myId) return []
  const mayMove = can(detail, P.MOVE_MEMBERS)
  const targets = inOrder(detail.channels).filter(({ id, type }) => type === 'voice' && id !== channel.id)
  const title = t('srv.manage.moveTo')
  const items = targets.map((target) => ({
    key: `v${target.id}`,
    label: target.name,
    lines: 1,
    onPress: () => moveInVoice(userId, channel.id, target.id),
  }))
  const move = { key: 'move', label: title, icon: menuIcon('swap'), submenu: { key: 'move', title, items } }
  const disconnect = {
    key: 'disconnect',
    label: t('srv.manage.disconnect'),
    icon: menuIcon('phone-off'),
    onPress: () => disconnectFromVoice(userId, channel.id),
  }
  return [
    ...voiceModItems(serverId, detail, myId, person),
    ...(mayMove && items.length ? [move] : []),
    ...(mayMove ? [disconnect] : []),
    ...(userId === detail.ownerId ? [] : removalItems(detail, { userId, name: voiceName(person) }, onRemove)),
  ]
}

interface DeleteDialogProps {
  serverId: number
  deletion: Deletion | null
  onClose: () => void
}

function DeleteDialog({ serverId, deletion, onClose }: DeleteDialogProps) {
  const isSection = deletion?.kind === 'section'
  const remove = async () => {
    onClose()
    if (!deletion) return
    const request =
      deletion.kind === 'section'
        ? api.deleteSection(serverId, deletion.section.id)
        : api.deleteChannel(serverId, deletion.channel.id)
    const isDone = await tellOutcome(request, {
      done: t(isSection ? 'srv.manage.categoryDeleted' : 'srv.manage.channelDeleted'),
      failed: t('srv.error'),
      codes: SERVER_ERRORS,
    })
    if (isDone) reload(serverId)
  }
  return (
    <ConfirmDialog
      visible={deletion !== null}
      danger
      title={t(isSection ? 'srv.manage.deleteCategoryTitle' : 'srv.manage.deleteChannelTitle')}
      message={
        deletion?.kind === 'section'
          ? t('srv.manage.deleteCategoryBody', { name: isolate(deletion.section.name) })
          : t('srv.manage.deleteChannelBody', { name: channelTag(deletion?.channel.name) })
      }
      confirmLabel={t('common.delete')}
      onConfirm={() => void remove()}
      onCancel={onClose}
    />
  )
}
