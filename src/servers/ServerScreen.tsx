import { useLocalSearchParams } from 'expo-router'
import { type ReactElement, useCallback, useEffect, useMemo, useState } from 'react'
import { ScrollView, StyleSheet, View } from 'react-native'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { CallMiniBar } from '@/call-ui/CallMiniBar'
import type { Channel, ServerSection } from '@/core/protocol'
import { readId } from '@/core/unknownValues'
import { BottomNav } from '@/home/BottomNav'
import { t } from '@/i18n/text'
import { AudioPlayerBar } from '@/media/AudioPlayerBar'
import { useChannels } from '@/messaging/channels/channelsStore'
import { goHome } from '@/ui/homeTab'
import { Icon } from '@/ui/Icon'
import type { IconName } from '@/ui/iconPaths'
import { useGoBackOr } from '@/ui/leaveScreen'
import { PressScale } from '@/ui/motion/PressScale'
import { useOpenScreen } from '@/ui/openGates'
import { SlowSpinner } from '@/ui/SlowSpinner'
import { OneLine } from '@/ui/text/OneLine'
import { colors, fonts, textStyles } from '@/ui/theme'
import { useRefreshControl } from '@/ui/useRefreshControl'
import { WorldEntryRow } from '@/web-pages/world/WorldEntryRow'
import { useWorld } from '@/web-pages/worldAccess'
import { CreateChannelDialog } from './CreateChannelDialog'
import { ServerChannels } from './ServerChannels'
import { ServerSheet } from './ServerSheet'
import { ServerTopBar } from './ServerTopBar'
import { useChannelManage } from './useChannelManage'
import { useServerDetail } from './useOpenServer'
import { useServerGone } from './useServerGone'

export function ServerScreen() {
  const insets = useSafeAreaInsets()
  const serverId = readId(useLocalSearchParams<{ id: string }>().id)
  const row = useChannels(({ servers }) => servers.find(({ id }) => id === serverId))
  const detail = useServerDetail(serverId)
  const server = detail ?? row
  const [sheetOpen, setSheetOpen] = useState(false)
  const [createIn, setCreateIn] = useState<number | null>()
  useLiveServer(serverId)
  const goBack = useGoBackOr(toServers)
  const open = useWaysOn(serverId)

  const { canManage, channelMenu, sectionMenu, personMenu, newSection, dialogs } = useChannelManage(
    serverId,
    detail,
    { onNewChannel: setCreateIn },
  )
  const manage = useMemo(
    () =>
      canManage
        ? { addChannel: ({ id }: ServerSection) => setCreateIn(id), channelMenu, sectionMenu }
        : undefined,
    [canManage, channelMenu, sectionMenu],
  )
  const world = <WorldEntry serverId={serverId} />
  const hasUnread = row
    ? row.unreadCount > 0 || row.mentionCount > 0
    : Boolean(detail?.channels.some(({ unreadCount }) => unreadCount > 0))

  return (
    <View style={[styles.screen, { paddingTop: insets.top }]}>
      <AudioPlayerBar />
      <ServerTopBar
        server={server}
        onBack={goBack}
        onOpenSheet={() => setSheetOpen(true)}
        onMembers={open.members}
      />
      {detail ? (
        <ServerChannels
          detail={detail}
          header={world}
          openChannel={open.channel}
          personMenu={personMenu}
          manage={manage}
        />
      ) : (
        <Waiting serverId={serverId} header={world} />
      )}
      {canManage && (
        <View style={styles.creation}>
          <CreateButton icon="plus" label={t('channel.new')} onPress={() => setCreateIn(null)} />
          <CreateButton icon="folder" label={t('srv.manage.newCategory')} onPress={newSection} />
        </View>
      )}
      <CallMiniBar idle={false} />
      <BottomNav tab="channels" nested />
      {server && (
        <ServerSheet
          visible={sheetOpen}
          server={server}
          hasUnread={hasUnread}
          onClose={() => setSheetOpen(false)}
        />
      )}
      <CreateChannelDialog serverId={serverId} sectionId={createIn} onClose={() => setCreateIn(undefined)} />
      {dialogs}
    </View>
  )
}

/** Loads the server, and keeps it up to date while its screen is there. */
function useLiveServer(serverId: number): void {
  const isGone = useServerGone(serverId)
  useEffect(() => useChannels.getState().watchServer(serverId), [serverId])
  useEffect(() => {
    if (!isGone) void useChannels.getState().loadServer(serverId)
  }, [serverId, isGone])
}

/** Until the server has come. After a failure the user can pull it down. */
function Waiting({ serverId, header }: { serverId: number; header: ReactElement }) {
  const refreshControl = useRefreshControl(() => useChannels.getState().loadServer(serverId))
  return (
    <ScrollView refreshControl={refreshControl} contentContainerStyle={styles.waiting}>
      {header}
      <SlowSpinner style={styles.spinner} />
    </ScrollView>
  )
}

function WorldEntry({ serverId }: { serverId: number }) {
  const openScreen = useOpenScreen()
  const can = useWorld((state) => state.can)
  if (!can) return null
  const open = () => openScreen({ pathname: '/world', params: { id: String(serverId) } })
  return <WorldEntryRow onPress={open} />
}

const toServers = () => goHome('channels')

function useWaysOn(serverId: number) {
  const openScreen = useOpenScreen()
  const members = useCallback(
    () => openScreen({ pathname: '/server-members', params: { id: String(serverId) } }),
    [openScreen, serverId],
  )
  const channel = useCallback(
    ({ id }: Channel) =>
      openScreen({ pathname: '/channel/[id]', params: { id: String(id), serverId: String(serverId) } }),
    [openScreen, serverId],
  )
  return { members, channel }
}

interface CreateButtonProps {
  icon: IconName
  label: string
  onPress: () => void
}

function CreateButton({ icon, label, onPress }: CreateButtonProps) {
  return (
    <PressScale accessibilityRole="button" onPress={onPress} style={styles.create}>
      <Icon name={icon} size={16} color={colors.textSecondary} />
      <OneLine style={styles.createText}>{label}</OneLine>
    </PressScale>
  )
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: colors.bgSecondary },
  waiting: { flexGrow: 1, paddingTop: 8 },
  spinner: { flex: 1 },
  creation: { flexDirection: 'row', gap: 8, paddingHorizontal: 12, paddingVertical: 8 },
  create: {
    flex: 1,
    minWidth: 0,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 7,
    height: 38,
    paddingHorizontal: 8,
    borderRadius: 10,
    backgroundColor: colors.bgTertiary,
  },
  createText: { ...textStyles.note, fontFamily: fonts.medium, flexShrink: 1, color: colors.textPrimary },
})
