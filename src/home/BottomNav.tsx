import { useEffect } from 'react'
import { StyleSheet, useWindowDimensions, View } from 'react-native'
import Animated from 'react-native-reanimated'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { openAccountsSheet } from '@/accounts/AccountsSheet'
import { Avatar } from '@/avatars/Avatar'
import { ServersIcon } from '@/home/servers/ServersIcon'
import { t } from '@/i18n/text'
import { unreadTotals } from '@/messaging/badgeRules'
import { useChannels } from '@/messaging/channels/channelsStore'
import { useChat } from '@/messaging/chats/chatStore'
import { goHome, type HomeTab, setHomeTab } from '@/ui/homeTab'
import { Icon } from '@/ui/Icon'
import { spring } from '@/ui/motion/motion'
import { MotionScope } from '@/ui/motion/Moving'
import { useSelector } from '@/ui/motion/useSelector'
import { useOpenScreen } from '@/ui/openGates'
import { accentA, colors } from '@/ui/theme'
import { NAV_ROW_H, navBottomPad, type NavButton, navButtons } from './navRules'
import { NavTab, TAB_HEIGHT } from './NavTab'
import { useHomeChat } from './useHomeChat'

const ICON = 23

interface BottomNavProps {
  tab?: HomeTab
  /** The bar stands on a screen above the home screen. */
  nested?: boolean
}

export function BottomNav({ tab = 'dm', nested = false }: BottomNavProps) {
  const insets = useSafeAreaInsets()
  const { width } = useWindowDimensions()
  const pill = useSelector(tab, { config: spring.fastSpatial })
  useServersOnce()
  const bottom = navBottomPad(insets.bottom)
  return (
    <View role="tablist" style={[styles.bar, { height: NAV_ROW_H + bottom, paddingBottom: bottom }]}>
      {/* A browser tells of tabs that change their size, not of those that only move with the window. */}
      <MotionScope key={width}>
        <View style={styles.row}>
          <Animated.View key={pill.key} style={[styles.pill, pill.style]} pointerEvents="none" />
          {navButtons().map((button) => (
            <Button key={button} button={button} tab={tab} nested={nested} onLayoutFor={pill.onLayoutFor} />
          ))}
        </View>
      </MotionScope>
    </View>
  )
}

/** The badge of the servers counts on every screen that shows the bar. */
function useServersOnce(): void {
  useEffect(() => {
    const { serversLoaded, loadingServers, loadServers } = useChannels.getState()
    if (!serversLoaded && !loadingServers) void loadServers()
  }, [])
}

interface ButtonProps extends Required<BottomNavProps> {
  button: NavButton
  onLayoutFor: ReturnType<typeof useSelector>['onLayoutFor']
}

function Button({ button, ...rest }: ButtonProps) {
  if (button === 'games') return <GamesTab />
  if (button === 'me') return <MeTab />
  return <PaneTab pane={button} {...rest} />
}

function PaneTab({ pane, tab, nested, onLayoutFor }: Omit<ButtonProps, 'button'> & { pane: HomeTab }) {
  const active = pane === tab
  const chats = useChat((state) => (pane === 'dm' ? unreadTotals(state.conversations, []).dm : 0))
  const servers = useChannels((state) => (pane === 'channels' ? unreadTotals([], state.servers).server : 0))
  const look = {
    size: ICON,
    color: active ? colors.accent : colors.textSecondary,
    strokeWidth: active ? 2.5 : 2,
  }
  return (
    <NavTab
      icon={pane === 'dm' ? <Icon name="users" {...look} /> : <ServersIcon {...look} />}
      label={t(pane === 'dm' ? 'nav.dms' : 'nav.channels')}
      active={active}
      unread={active ? 0 : chats + servers}
      onPress={() => (nested ? goHome(pane) : setHomeTab(pane))}
      onLayout={onLayoutFor(pane)}
    />
  )
}

function GamesTab() {
  const openScreen = useOpenScreen()
  return (
    <NavTab
      icon={<Icon name="gamepad" size={ICON} color={colors.textSecondary} strokeWidth={2} />}
      label={t('nav.games')}
      active={false}
      onPress={() => openScreen('/games')}
    />
  )
}

function MeTab() {
  const openScreen = useOpenScreen()
  const user = useHomeChat((state) => state.user)
  return (
    <NavTab
      icon={<Avatar size="xs" name={user?.displayName || user?.username} id={user?.id} uri={user?.avatar} />}
      label={t('nav.me')}
      active={false}
      onPress={() => openScreen('/me')}
      onLongPress={openAccountsSheet}
      hint={t('accounts.title')}
    />
  )
}

const styles = StyleSheet.create({
  bar: {
    justifyContent: 'center',
    paddingHorizontal: 12,
    borderTopWidth: 1,
    borderTopColor: colors.borderSubtle,
    backgroundColor: colors.bgSecondary,
  },
  row: { height: TAB_HEIGHT, flexDirection: 'row', gap: 4 },
  pill: {
    position: 'absolute',
    left: 0,
    top: 0,
    height: TAB_HEIGHT,
    borderRadius: 16,
    backgroundColor: accentA(0.13),
  },
})
