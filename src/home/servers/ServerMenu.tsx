import { useState } from 'react'
import { useWindowDimensions } from 'react-native'
import { muteMenuItem } from '@/alerts/muteMenuItem'
import type { Server } from '@/core/protocol'
import { home } from '@/home/homeColors'
import { SERVER_ERRORS } from '@/i18n/codeTexts'
import { isolate } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { useChannels } from '@/messaging/channels/channelsStore'
import { useChat } from '@/messaging/chats/chatStore'
import { Icon } from '@/ui/Icon'
import { ConfirmDialog } from '@/ui/layers/ConfirmDialog'
import { MenuHead } from '@/ui/popover/MenuHead'
import { menuIcon } from '@/ui/popover/menuIcon'
import { Popover } from '@/ui/popover/Popover'
import type { PopoverAnchor } from '@/ui/popover/popoverPlacement'
import type { PopoverItem } from '@/ui/popover/popoverTypes'
import { copyText } from '@/ui/toast/copyText'
import { tellOutcome } from '@/ui/toast/tellOutcome'
import { ServerDot } from './ServerDot'
import { MUTE_OPTIONS, serverMuteHint } from './serverMuteRules'

const WIDTH = 240

interface ServerMenuProps {
  /** Opens the menu while given. */
  server: Server | null
  /** The middle of the window when missing. */
  anchor: PopoverAnchor | null
  favorite: boolean
  onToggleFavorite: (serverId: number) => void
  onEnter: (server: Server) => void
  onClose: () => void
}

/** What can be done to a server from the list. Its question outlives the menu, so it stays mounted. */
export function ServerMenu(props: ServerMenuProps) {
  const { server, anchor, onClose } = props
  const window = useWindowDimensions()
  const live = useChannels(({ servers }) => server && servers.find(({ id }) => id === server.id))
  const row = live ?? server
  const [leaving, setLeaving] = useState<Server | null>(null)
  return (
    <>
      <Popover
        visible={row !== null}
        anchor={anchor ?? { x: window.width / 2, y: window.height / 2 }}
        width={WIDTH}
        haptic="longPress"
        header={
          row && (
            <MenuHead
              width={WIDTH}
              picture={<ServerDot server={row} size={32} />}
              name={row.name}
              hint={serverMuteHint(row.mutedUntil)}
            />
          )
        }
        items={row ? menuItems(row, props, () => setLeaving(row)) : []}
        accessibilityLabel={row?.name}
        onClose={onClose}
      />
      <LeaveDialog server={leaving} onDone={() => setLeaving(null)} />
    </>
  )
}

function menuItems(
  row: Server,
  { favorite, onToggleFavorite, onEnter }: ServerMenuProps,
  onLeave: () => void,
): PopoverItem[] {
  const { markServerRead, muteServer } = useChannels.getState()
  const told = { failed: t('srv.error'), codes: SERVER_ERRORS }
  const muting = muteMenuItem({
    mutedUntil: row.mutedUntil,
    hint: serverMuteHint(row.mutedUntil),
    labels: { mute: t('srv.mute'), unmute: t('srv.unmute') },
    choices: MUTE_OPTIONS,
    mute: (minutes) => void tellOutcome(muteServer(row.id, minutes), told),
  })
  const leave: PopoverItem = {
    key: 'leave',
    label: t('srv.leaveServer'),
    icon: menuIcon('logout'),
    danger: true,
    onPress: onLeave,
  }
  return [
    {
      key: 'read',
      label: t('srv.markRead'),
      icon: menuIcon('double-check'),
      disabled: !row.unreadCount && !row.mentionCount,
      onPress: () => void tellOutcome(markServerRead(row.id), told),
    },
    { key: 'enter', label: t('srv.enterServer'), icon: menuIcon('login'), onPress: () => onEnter(row) },
    {
      key: 'fav',
      label: t(favorite ? 'srv.unfavorite' : 'srv.favorite'),
      icon: (color) => <Icon name="star" size={19} color={favorite ? home.gold : color} filled={favorite} />,
      onPress: () => onToggleFavorite(row.id),
    },
    muting,
    {
      key: 'copy',
      label: t('srv.copyId'),
      icon: menuIcon('copy'),
      onPress: () => void copyText(String(row.id)),
    },
    ...(useChat.getState().user?.id === row.ownerId ? [] : [leave]),
  ]
}

function LeaveDialog({ server, onDone }: { server: Server | null; onDone: () => void }) {
  const name = isolate(server?.name)
  const leave = () => {
    onDone()
    if (!server) return
    void tellOutcome(useChannels.getState().leaveServer(server.id), {
      done: t('srv.left'),
      failed: t('srv.leaveFailed'),
      codes: SERVER_ERRORS,
    })
  }
  return (
    <ConfirmDialog
      visible={server !== null}
      danger
      title={t('srv.leaveTitle', { name })}
      message={t('srv.leaveMsg', { name })}
      confirmLabel={t('srv.leaveServer')}
      onConfirm={leave}
      onCancel={onDone}
    />
  )
}
