import { useRef } from 'react'
import type { View } from 'react-native'
import { HeaderButton } from '@/chat/HeaderButton'
import { t } from '@/i18n/text'
import { measureAnchor } from '@/ui/popover/anchor'
import { menuIcon } from '@/ui/popover/menuIcon'
import { openPopover } from '@/ui/popover/Popover'
import type { PopoverItem } from '@/ui/popover/popoverTypes'

const WIDTH = 236

interface GroupMenuButtonProps {
  isOwner: boolean
  hasPicture: boolean
  onRename: () => void
  onPicture: () => void
  onNoPicture: () => void
  onBans: () => void
  onLeave: () => void
  onDelete: () => void
}

/** What a member may do with a group, and its owner besides. */
export function GroupMenuButton(props: GroupMenuButtonProps) {
  const button = useRef<View>(null)

  const items = (): PopoverItem[] => [
    { key: 'rename', label: t('group.rename'), icon: menuIcon('edit'), onPress: props.onRename },
    { key: 'pic', label: t('group.changePicture'), icon: menuIcon('camera'), onPress: props.onPicture },
    ...(props.hasPicture
      ? [
          {
            key: 'nopic',
            label: t('group.removePicture'),
            icon: menuIcon('image'),
            onPress: props.onNoPicture,
          },
        ]
      : []),
    ...(props.isOwner
      ? [{ key: 'bans', label: t('group.banned'), icon: menuIcon('block'), onPress: props.onBans }]
      : []),
    {
      key: 'leave',
      label: t('info.leaveGroup'),
      icon: menuIcon('logout'),
      danger: true,
      onPress: props.onLeave,
    },
    ...(props.isOwner
      ? [
          {
            key: 'delete',
            label: t('group.delete'),
            icon: menuIcon('trash'),
            danger: true,
            onPress: props.onDelete,
          },
        ]
      : []),
  ]

  const open = async () => {
    const anchor = await measureAnchor(button.current)
    if (anchor) openPopover({ anchor, items: items(), width: WIDTH, accessibilityLabel: t('group.more') })
  }
  return <HeaderButton ref={button} icon="more" label={t('group.more')} onPress={() => void open()} />
}
