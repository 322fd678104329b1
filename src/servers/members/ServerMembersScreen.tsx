import { useLocalSearchParams } from 'expo-router'
import { useCallback, useMemo, useState } from 'react'
import { type GestureResponderEvent, StyleSheet, View } from 'react-native'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import type { ServerDetail, ServerMember } from '@/core/protocol'
import { readId } from '@/core/unknownValues'
import { localDigits, t } from '@/i18n/text'
import { useChannels } from '@/messaging/channels/channelsStore'
import { can, outranksMember, P } from '@/messaging/channels/permissionRules'
import { memberName } from '@/messaging/channels/serverRecords'
import { useChat } from '@/messaging/chats/chatStore'
import { readersOrder } from '@/messaging/people/persianOrder'
import { canReportUser } from '@/reports/abuseReportRules'
import { openUserReport } from '@/reports/reportOpeners'
import { SearchField } from '@/ui/fields/SearchField'
import { Icon } from '@/ui/Icon'
import { PressScale } from '@/ui/motion/PressScale'
import { PageHeader } from '@/ui/PageHeader'
import { anchorFromEvent, measureAnchor } from '@/ui/popover/anchor'
import { menuIcon } from '@/ui/popover/menuIcon'
import { openPopover } from '@/ui/popover/Popover'
import type { PopoverItem } from '@/ui/popover/popoverTypes'
import { SlowSpinner } from '@/ui/SlowSpinner'
import { EmptyText } from '@/ui/text/EmptyText'
import { OneLine } from '@/ui/text/OneLine'
import { colors, fonts, textStyles } from '@/ui/theme'
import { useLatest } from '@/ui/useLatest'
import { FixedRows } from '../FixedRows'
import { removalItems } from '../moderation/removalItems'
import { useMemberModeration } from '../moderation/useMemberModeration'
import { type Removal, RemovalDialog } from '../RemovalDialog'
import { useBackToServer } from '../useBackToServer'
import { useOpenServer, useServerDetail } from '../useOpenServer'
import { findMembers, orderMembers } from './memberListRules'
import { MEMBER_ROW_HEIGHT, MemberRow } from './MemberRow'
import { ServerBans } from './ServerBans'
import { useMembers } from './useMembers'

const MENU_WIDTH = 232
const compare = readersOrder()
const keyOf = ({ userId }: ServerMember) => String(userId)
const rowHeight = () => MEMBER_ROW_HEIGHT
const rowKind = () => 'member'

export function ServerMembersScreen() {
  const insets = useSafeAreaInsets()
  const serverId = readId(useLocalSearchParams<{ id: string }>().id)
  useOpenServer(serverId)
  const goBack = useBackToServer(serverId)
  const detail = useServerDetail(serverId)
  const { members, reload, remove } = useMembers(serverId)
  const [query, setQuery] = useState('')
  const [showsBans, setShowsBans] = useState(false)
  const [removal, setRemoval] = useState<Removal | null>(null)
  const ordered = useMemo(
    () => members && orderMembers(members, detail?.ownerId, compare),
    [members, detail?.ownerId],
  )
  const shown = useMemo(() => ordered && findMembers(ordered, query), [ordered, query])
  const { dialogs, renderRow } = useMemberRows(serverId, detail, reload, setRemoval)
  const count = members ? ` (${localDigits(members.length)})` : ''

  return (
    <View style={[styles.screen, { paddingTop: insets.top }]}>
      <PageHeader title={t('srv.manage.members') + count} onBack={goBack}>
        {can(detail, P.BAN_MEMBERS) && (
          <PressScale accessibilityRole="button" onPress={() => setShowsBans(true)} style={styles.bans}>
            <Icon name="block" size={15} color={colors.textSecondary} />
            <OneLine style={styles.bansText}>{t('srv.manage.bans')}</OneLine>
          </PressScale>
        )}
      </PageHeader>
      <View style={styles.search}>
        <SearchField value={query} onChangeText={setQuery} placeholder={t('srv.manage.searchMembers')} />
      </View>
      {shown ? (
        <FixedRows
          rows={shown}
          typed={query}
          keyOf={keyOf}
          heightOf={rowHeight}
          kindOf={rowKind}
          renderRow={renderRow}
          contentStyle={{ paddingBottom: insets.bottom + 12 }}
          empty={<EmptyText style={styles.nobody}>{t('srv.manage.noMembers')}</EmptyText>}
        />
      ) : (
        <SlowSpinner style={styles.waiting} />
      )}
      <ServerBans serverId={serverId} visible={showsBans} onClose={() => setShowsBans(false)} />
      <RemovalDialog
        serverId={serverId}
        removal={removal}
        onClose={() => setRemoval(null)}
        onRemoved={(userId) => {
          remove(userId)
          void useChannels.getState().loadServer(serverId, { quiet: true })
        }}
      />
      {dialogs}
    </View>
  )
}

/** Draws the members, each with the menu of what the user may do to them. */
function useMemberRows(
  serverId: number,
  detail: ServerDetail | undefined,
  onChanged: () => void,
  onRemove: (removal: Removal) => void,
) {
  const myId = useChat(({ user }) => user?.id)
  const { itemsFor, dialogs } = useMemberModeration(serverId, detail, onChanged)

  const actionsFor = useCallback(
    (member: ServerMember): PopoverItem[] => {
      const { userId, username, isBot } = member
      const name = memberName(member)
      const report: PopoverItem = {
        key: 'report',
        label: t('abuse.title'),
        icon: menuIcon('flag'),
        danger: true,
        onPress: () => openUserReport({ id: userId, displayName: name, username }),
      }
      return [
        ...itemsFor(member),
        ...(outranksMember(detail, myId, member) ? removalItems(detail, { userId, name }, onRemove) : []),
        ...(canReportUser({ id: userId, username, isBot }, myId) ? [report] : []),
      ]
    },
    [itemsFor, detail, myId, onRemove],
  )

  const openMenu = useLatest(async (member: ServerMember, event: GestureResponderEvent, felt: boolean) => {
    const items = actionsFor(member)
    if (!items.length) return
    const pressed = anchorFromEvent(event)
    // A key is pressed nowhere.
    const button = pressed.x || pressed.y ? null : event.currentTarget
    openPopover({
      anchor: (await measureAnchor(button)) ?? pressed,
      items,
      width: MENU_WIDTH,
      haptic: felt ? 'longPress' : undefined,
      accessibilityLabel: memberName(member),
    })
  })

  const renderRow = useCallback(
    (item: ServerMember) => (
      <MemberRow
        member={item}
        isMe={item.userId === myId}
        isOwner={item.userId === detail?.ownerId}
        onMenu={actionsFor(item).length ? openMenu : undefined}
      />
    ),
    [detail?.ownerId, myId, actionsFor, openMenu],
  )
  return { dialogs, renderRow }
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: colors.bgPrimary },
  bans: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    height: 34,
    marginRight: 6,
    paddingHorizontal: 11,
    borderRadius: 17,
    backgroundColor: colors.bgTertiary,
  },
  bansText: { ...textStyles.note, fontFamily: fonts.medium, color: colors.textPrimary },
  search: { flexDirection: 'row', paddingHorizontal: 14, paddingBottom: 10 },
  waiting: { flex: 1 },
  nobody: { paddingTop: 56 },
})
