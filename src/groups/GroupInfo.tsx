import { router } from 'expo-router'
import { useCallback, useMemo, useState } from 'react'
import { FlatList, StyleSheet, View } from 'react-native'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { useShallow } from 'zustand/react/shallow'
import { GoneDialog } from '@/chat/chat-menu/ChatMenuDialogs'
import type { GoneKind } from '@/chat/chat-menu/chatMenuRules'
import { useOpenPerson } from '@/chat/openPerson'
import type { ChatInfo, ChatMember } from '@/core/protocol'
import { dirStyle, writtenDir } from '@/i18n/direction'
import { toPersianNum } from '@/i18n/format'
import { t, tp } from '@/i18n/text'
import { useChat } from '@/messaging/chats/chatStore'
import { LoadFailed } from '@/ui/LoadFailed'
import { PageHeader } from '@/ui/PageHeader'
import { SlowSpinner } from '@/ui/SlowSpinner'
import { OneLine } from '@/ui/text/OneLine'
import { SectionTitle } from '@/ui/text/SectionTitle'
import { colors } from '@/ui/theme'
import { useWhenInFront } from '@/ui/useWhenInFront'
import { AddMembersPanel } from './AddMembersPanel'
import { shownGroup } from './chatInfoRules'
import { GroupAbout } from './GroupAbout'
import { GroupBans } from './GroupBans'
import { GroupInviteBox } from './GroupInviteBox'
import { GroupMemberRow } from './GroupMemberRow'
import { GroupMenuButton } from './GroupMenuButton'
import { GroupPicture } from './GroupPicture'
import { InfoHead, nameStyle } from './InfoHead'
import { LeaveRow } from './LeaveRow'
import { RemoveMemberDialog } from './RemoveMemberDialog'
import { RenameDialog } from './RenameDialog'
import type { HeldInfo } from './useChatInfo'
import { useGroupPicture } from './useGroupPicture'
import { useInfoDoors } from './useInfoDoors'

const keyOf = ({ id }: ChatMember) => String(id)
const NOBODY: ChatMember[] = []
const refreshList = () => void useChat.getState().fetchConversations()
const goHome = () => router.dismissTo('/')

type Open = 'add' | 'rename' | 'bans' | null

interface GroupInfoProps extends HeldInfo {
  id: number
  info: ChatInfo
  /** Begins with the way to bring others in. */
  invites: boolean
  opensChat: boolean
}

/** The page of a group: what it is, who is in it, and what the user may change. */
export function GroupInfo({ id, info, state, reload, edit, invites, opensChat }: GroupInfoProps) {
  const insets = useSafeAreaInsets()
  const isLoaded = state === 'loaded'
  const [open, setOpen] = useState<Open>(invites ? 'add' : null)
  const [removing, setRemoving] = useState<ChatMember | null>(null)
  const [going, setGoing] = useState<GoneKind | null>(null)
  const close = () => setOpen(null)
  const [isGone, setGone] = useState(false)
  useWhenInFront(isGone, goHome)

  const myId = useChat((state) => state.user?.id)
  const row = useChat(
    useShallow(({ conversations }) => {
      const group = conversations.find((one) => one.id === id && one.type === 'group')
      return group && { name: group.name, avatar: group.avatar, memberCount: group.memberCount }
    }),
  )
  const { name, avatar } = shownGroup(row, info, t('info.group'))
  const { members } = info
  const memberCount = isLoaded ? members.length : (row?.memberCount ?? 0)
  const me = members.find((member) => member.id === myId)
  const isOwner = me?.role === 'owner'
  const memberIds = useMemo(() => members.map((member) => member.id), [members])

  const { openChat, call } = useInfoDoors(id, info.type, name, opensChat)
  const openPerson = useOpenPerson()
  const picture = useGroupPicture(id, edit)
  const renderMember = useCallback(
    ({ item }: { item: ChatMember }) => (
      <GroupMemberRow
        member={item}
        isMe={item.id === myId}
        onOpen={openPerson}
        onRemove={isOwner ? setRemoving : undefined}
      />
    ),
    [myId, openPerson, isOwner],
  )

  return (
    <View style={[styles.screen, { paddingTop: insets.top }]}>
      <PageHeader title={t('info.groupInfo')}>
        {me && (
          <GroupMenuButton
            isOwner={isOwner}
            hasPicture={avatar !== null}
            onRename={() => setOpen('rename')}
            onPicture={picture.pick}
            onNoPicture={picture.remove}
            onBans={() => setOpen('bans')}
            onLeave={() => setGoing('leave')}
            onDelete={() => setGoing('deleteGroup')}
          />
        )}
      </PageHeader>
      <FlatList
        data={isLoaded ? members : NOBODY}
        renderItem={renderMember}
        keyExtractor={keyOf}
        keyboardShouldPersistTaps="handled"
        ListHeaderComponent={
          <View style={styles.head}>
            <InfoHead
              picture={
                <GroupPicture
                  id={id}
                  name={name}
                  uri={avatar}
                  busy={picture.busy}
                  onPick={me && picture.pick}
                />
              }
              name={<OneLine style={[nameStyle, dirStyle(writtenDir(name))]}>{name}</OneLine>}
              line={tp('chat.memberCount', memberCount)}
              onMessage={openChat}
              onCall={call}
              onAdd={me && (() => setOpen('add'))}
            >
              <GroupAbout
                conversationId={id}
                about={info.description}
                canEdit={me !== undefined}
                onSaved={(description) => edit({ description })}
              />
            </InfoHead>
            <SectionTitle text={`${t('info.members')} — ${toPersianNum(memberCount)}`} />
          </View>
        }
        ListEmptyComponent={
          state === 'failed' ? (
            <LoadFailed text={t('info.loadFailed')} onRetry={() => void reload()} />
          ) : (
            <SlowSpinner style={styles.waiting} />
          )
        }
        ListFooterComponent={isLoaded ? <LeaveRow onPress={() => setGoing('leave')} /> : null}
        contentContainerStyle={{ paddingBottom: insets.bottom + 24 }}
      />
      <AddMembersPanel
        conversationId={id}
        memberIds={memberIds}
        // Without the members it would offer them, too.
        visible={open === 'add' && isLoaded}
        onClose={close}
        onAdded={() => {
          void reload()
          refreshList()
        }}
        footer={<GroupInviteBox conversationId={id} groupName={name} isOwner={isOwner} />}
      />
      <RenameDialog
        conversationId={id}
        name={name}
        visible={open === 'rename'}
        onClose={close}
        onRenamed={(renamed) => {
          edit({ name: renamed })
          refreshList()
        }}
      />
      <GroupBans conversationId={id} visible={open === 'bans'} onClose={close} />
      <RemoveMemberDialog
        conversationId={id}
        member={removing}
        onClose={() => setRemoving(null)}
        onRemoved={() => void reload()}
      />
      <GoneDialog
        request={going && { conv: { id, name }, kind: going }}
        onDone={() => setGoing(null)}
        onGone={() => setGone(true)}
      />
    </View>
  )
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: colors.bgPrimary },
  head: { paddingTop: 12 },
  waiting: { marginTop: 20 },
})
