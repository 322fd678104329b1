import { useIsFocused } from 'expo-router'
import { memo, useCallback, useEffect, useState } from 'react'
import { ActivityIndicator, FlatList, StyleSheet, Text, View } from 'react-native'
import type { Server } from '@/core/protocol'
import { DiscoverSheet } from '@/home/discover/DiscoverSheet'
import { panelRow } from '@/home/panelSides'
import { useHomeChat } from '@/home/useHomeChat'
import { t } from '@/i18n/text'
import { canSeeChannels, useChannels } from '@/messaging/channels/channelsStore'
import { hideOnDrag } from '@/platform/keyboard/hideOnDrag'
import { Icon } from '@/ui/Icon'
import { IconButton } from '@/ui/IconButton'
import { Sheet, SheetItem, SheetTitle } from '@/ui/layers/Sheet'
import { LoadFailed } from '@/ui/LoadFailed'
import { PressScale } from '@/ui/motion/PressScale'
import { useOpenScreen } from '@/ui/openGates'
import type { PopoverAnchor } from '@/ui/popover/popoverPlacement'
import { AppText } from '@/ui/text/AppText'
import { OneLine } from '@/ui/text/OneLine'
import { colors, fonts, textStyles } from '@/ui/theme'
import { useRefreshControl } from '@/ui/useRefreshControl'
import { CreateServerDialog } from './CreateServerDialog'
import { JoinServerDialog } from './JoinServerDialog'
import { ServerFilters } from './ServerFilters'
import { ServerMenu } from './ServerMenu'
import { ServerRow } from './ServerRow'
import { refreshOverview } from './serversHomeStore'
import { useHomeVoiceJoin } from './useHomeVoiceJoin'
import { useReveal } from './useReveal'
import { useServersList } from './useServersList'

type Overlay = 'choose' | 'create' | 'join' | 'discover'

const keyOf = ({ id }: Server) => String(id)

/** The user's servers, and the ways to more of them. */
export function ServersPane({ active }: { active: boolean }) {
  const allowed = useHomeChat(({ user }) => canSeeChannels(user))
  const focused = useIsFocused()
  const wanted = active && allowed && focused
  useEffect(() => {
    if (wanted) void useChannels.getState().loadServers()
  }, [wanted])
  const [wasSeen, setWasSeen] = useState(active)
  if (active && !wasSeen) setWasSeen(true)
  return allowed ? <Servers wasSeen={wasSeen} /> : <Gated />
}

function Gated() {
  return (
    <View style={styles.empty}>
      <Text style={styles.sign}>🚧</Text>
      <AppText style={styles.emptyTitle}>{t('common.comingSoon')}</AppText>
      <AppText style={styles.emptyText}>{t('srv.gatedBody')}</AppText>
    </View>
  )
}

/** Hidden beside the chats most of the time: whatever moves the pane draws nothing in it. */
const Servers = memo(function Servers({ wasSeen }: { wasSeen: boolean }) {
  const servers = useChannels((state) => state.servers)
  const list = useServersList(servers)
  const voice = useHomeVoiceJoin()
  const { reveal, ...view } = useReveal<Server>()
  const refreshControl = useRefreshControl(() =>
    Promise.all([useChannels.getState().loadServers(), refreshOverview(0)]),
  )
  const [overlay, setOverlay] = useState<Overlay | null>(null)
  const [menu, setMenu] = useState<{ server: Server; anchor: PopoverAnchor } | null>(null)
  const close = () => setOverlay(null)
  const enter = useEnterServer()
  const enterFromOverlay = (server: { id: number }) => {
    close()
    enter(server)
  }
  const openMenu = useCallback((server: Server, anchor: PopoverAnchor) => setMenu({ server, anchor }), [])
  const add = useCallback(() => setOverlay('choose'), [])

  return (
    <View ref={view.pane} style={styles.pane}>
      <FlatList
        ref={view.list}
        data={list.shown}
        keyExtractor={keyOf}
        extraData={[list.voice, list.overview, list.openId, list.favorites, voice.busyId]}
        renderItem={({ item }) => (
          <ServerRow
            server={item}
            voice={list.voice[item.id] ?? null}
            online={list.overview?.[item.id]?.online ?? 0}
            expanded={item.id === list.openId}
            favorite={list.favorites.includes(item.id)}
            onToggle={list.toggleOpen}
            onOpened={reveal}
            onFavorite={list.toggleFavorite}
            onMenu={openMenu}
            onEnter={enter}
            onJoinVoice={voice.join}
            joiningId={voice.busyId}
          />
        )}
        keyboardShouldPersistTaps="handled"
        {...hideOnDrag}
        refreshControl={refreshControl}
        contentContainerStyle={styles.content}
        ListHeaderComponent={
          <View ref={view.head}>
            <ServerFilters
              serverCount={servers.length}
              query={list.query}
              onQuery={list.setQuery}
              filter={list.filter}
              onFilter={list.setFilter}
              counts={list.counts}
              connected={list.connected}
              wasSeen={wasSeen}
              onAdd={add}
            />
          </View>
        }
        ListEmptyComponent={<Empty hasServers={servers.length > 0} filterText={list.emptyText} onAdd={add} />}
        ListFooterComponent={<DiscoverButton onPress={() => setOverlay('discover')} />}
      />
      <Sheet visible={overlay === 'choose'} onClose={close}>
        <SheetTitle text={t('srv.addServer')} />
        <SheetItem
          icon={<Icon name="plus" size={20} color={colors.textSecondary} />}
          label={t('srv.createServer')}
          onPress={() => setOverlay('create')}
        />
        <SheetItem
          icon={<Icon name="link" size={20} color={colors.textSecondary} />}
          label={t('srv.joinByCode')}
          onPress={() => setOverlay('join')}
        />
      </Sheet>
      <CreateServerDialog visible={overlay === 'create'} onClose={close} onDone={enterFromOverlay} />
      <JoinServerDialog visible={overlay === 'join'} onClose={close} onDone={enterFromOverlay} />
      <DiscoverSheet visible={overlay === 'discover'} onClose={close} onOpen={enterFromOverlay} />
      <ServerMenu
        server={menu?.server ?? null}
        anchor={menu?.anchor ?? null}
        favorite={menu !== null && list.favorites.includes(menu.server.id)}
        onToggleFavorite={list.toggleFavorite}
        onEnter={enter}
        onClose={() => setMenu(null)}
      />
      {voice.dialog}
    </View>
  )
})

function useEnterServer(): (server: { id: number }) => void {
  const openScreen = useOpenScreen()
  return useCallback(
    ({ id }) => openScreen({ pathname: '/server/[id]', params: { id: String(id) } }),
    [openScreen],
  )
}

interface EmptyProps {
  hasServers: boolean
  /** Why the filter or the search leaves nothing. */
  filterText: string
  onAdd: () => void
}

function Empty({ hasServers, filterText, onAdd }: EmptyProps) {
  const waiting = useChannels(({ loadingServers, serversLoaded }) => loadingServers && !serversLoaded)
  const failed = useChannels((state) => state.serversFailed)
  if (waiting) return <ActivityIndicator color={colors.accent} style={styles.empty} />
  if (hasServers) return <AppText style={[styles.empty, styles.emptyText]}>{filterText}</AppText>
  if (failed) {
    const retry = () => void useChannels.getState().loadServers()
    return <LoadFailed text={t('srv.loadFailed')} onRetry={retry} style={styles.failed} />
  }
  return (
    <View style={styles.empty}>
      <IconButton
        icon="plus"
        label={t('srv.addServer')}
        size={28}
        color={colors.accent}
        onPress={onAdd}
        style={styles.bigAdd}
      />
      <AppText style={styles.emptyText}>{t('srv.noServers')}</AppText>
    </View>
  )
}

function DiscoverButton({ onPress }: { onPress: () => void }) {
  const waiting = useChannels(({ loadingServers, serversLoaded }) => loadingServers && !serversLoaded)
  if (waiting) return null
  return (
    <PressScale
      accessibilityRole="button"
      onPress={onPress}
      style={[styles.discover, { flexDirection: panelRow() }]}
    >
      <Icon name="compass" size={18} color={colors.accent} />
      <OneLine style={styles.discoverText}>{t('discover.newChannels')}</OneLine>
    </PressScale>
  )
}

const styles = StyleSheet.create({
  pane: { flex: 1 },
  content: { flexGrow: 1, paddingBottom: 16 },
  empty: { alignItems: 'center', gap: 16, paddingVertical: 48, paddingHorizontal: 32 },
  sign: { fontSize: 40 },
  emptyTitle: { ...textStyles.title, color: colors.textPrimary },
  emptyText: { ...textStyles.body, color: colors.textMuted, textAlign: 'center' },
  failed: { paddingVertical: 48 },
  bigAdd: {
    width: 64,
    height: 64,
    borderRadius: 32,
    backgroundColor: colors.accentSoft,
  },
  discover: {
    alignItems: 'center',
    justifyContent: 'center',
    gap: 9,
    height: 46,
    marginTop: 12,
    marginHorizontal: 14,
    borderRadius: 13,
    backgroundColor: colors.bgTertiary,
  },
  discoverText: { ...textStyles.body, fontFamily: fonts.semibold, color: colors.textPrimary },
})
