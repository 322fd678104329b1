import { useNavigation, useRouter } from 'expo-router'
import { StyleSheet, Text, View } from 'react-native'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import type { Call } from '@/calls/callState'
import { useCall } from '@/calls/callStore'
import { formatDuration } from '@/calls/callTime'
import { dirStyle, langDir, writtenDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { Icon } from '@/ui/Icon'
import type { IconName } from '@/ui/iconPaths'
import { OneLine } from '@/ui/OneLine'
import { PressScale } from '@/ui/PressScale'
import { colors, fonts, whiteA } from '@/ui/theme'
import { steadyDigits } from '@/ui/steadyDigits'
import { useLeaveScreen } from '@/ui/useLeaveScreen'
import { useNow } from '@/ui/useNow'
import { convRoom } from '@/web-pages/world/worldRules'
import { useWorld, WORLD_FIRE } from '@/web-pages/worldAccess'
import { callColors } from '../callColors'

/** With the room beside it. */
const BUTTON = 38
const SPACER = 46

interface CallHeaderProps {
  call: Call
  /** A touch, which keeps the header. */
  onTouch: () => void
}

export function CallHeader({ call, onTouch }: CallHeaderProps) {
  const minimize = useLeaveScreen()
  const insets = useSafeAreaInsets()
  const isActive = useCall(({ phase }) => phase === 'active')
  const hasRoom = useHasRoom(call)
  const between = (Number(isActive) + Number(hasRoom)) * SPACER
  const padding = { paddingTop: insets.top, paddingLeft: insets.left + 12, paddingRight: insets.right + 12 }
  return (
    <View style={padding} pointerEvents="box-none">
      <View style={styles.row} pointerEvents="box-none">
        <HeaderButton icon="chevron-down" label={t('call.minimize')} onPress={minimize} onTouch={onTouch} />
        <View style={[styles.counterweight, { width: between }]} pointerEvents="none" />
        <View style={styles.titles} pointerEvents="none">
          <OneLine style={[styles.title, dirStyle(writtenDir(call.title))]}>{call.title}</OneLine>
          <CallStatus startedAt={call.startedAt} />
        </View>
        {hasRoom && <RoomButton id={call.id} onTouch={onTouch} />}
        {isActive && <ShareButton onTouch={onTouch} />}
        <BackToButton call={call} onTouch={onTouch} />
      </View>
      <Warnings />
    </View>
  )
}

function CallStatus({ startedAt }: Pick<Call, 'startedAt'>) {
  const isOutgoing = useCall(({ phase }) => phase === 'outgoing')
  const now = useNow()
  const running = startedAt ? formatDuration(now - startedAt) : t('call.voiceConnected')
  return (
    <Text
      numberOfLines={1}
      style={[styles.status, steadyDigits(), isOutgoing && styles.calling, dirStyle(langDir())]}
    >
      {isOutgoing ? t('call.calling') : running}
    </Text>
  )
}

function Warnings() {
  const isInterrupted = useCall((state) => state.interrupted)
  const isSharing = useCall((state) => state.shareOn)
  return (
    <>
      {isInterrupted && (
        <Text
          numberOfLines={1}
          role="alert"
          style={[styles.warning, styles.interrupted, dirStyle(langDir())]}
        >
          {t('call.interrupted')}
        </Text>
      )}
      {isSharing && (
        <Text numberOfLines={1} style={[styles.warning, styles.sharing, dirStyle(langDir())]}>
          {t('call.sharing')}
        </Text>
      )}
    </>
  )
}

interface HeaderButtonProps {
  icon: IconName
  label: string
  onPress: () => void
  onTouch: () => void
  color?: string
  active?: boolean
  disabled?: boolean
  reach?: number
}

function HeaderButton({
  icon,
  label,
  onPress,
  onTouch,
  color,
  active,
  disabled,
  reach = 10,
}: HeaderButtonProps) {
  const ink = active ? colors.bgPrimary : (color ?? colors.textPrimary)
  return (
    <PressScale
      scaleTo={0.9}
      hitSlop={reach}
      accessibilityRole="button"
      accessibilityLabel={label}
      accessibilityState={{ selected: active }}
      aria-pressed={active}
      disabled={disabled}
      onPressIn={onTouch}
      onPress={onPress}
      style={[styles.button, active && styles.active, disabled && styles.disabled]}
    >
      <Icon name={icon} size={20} color={ink} />
    </PressScale>
  )
}

const mayEnterRoom = ({ scope, id }: Call, can: boolean) => can && scope === 'conv' && id > 0

/** The conversation's room in the world. */
function useHasRoom(call: Call): boolean {
  const can = useWorld((state) => state.can)
  return useCall(({ phase }) => phase === 'active') && mayEnterRoom(call, can)
}

function RoomButton({ id, onTouch }: { id: number; onTouch: () => void }) {
  const router = useRouter()
  const enter = () => {
    const { call } = useCall.getState()
    if (call?.id !== id || !mayEnterRoom(call, useWorld.getState().can)) return
    router.push({ pathname: '/world', params: { id: String(convRoom(id)) } })
  }
  return (
    <View style={styles.beside}>
      <HeaderButton
        icon="flame"
        color={WORLD_FIRE}
        label={t('world.entry')}
        reach={6}
        onPress={enter}
        onTouch={onTouch}
      />
    </View>
  )
}

function ShareButton({ onTouch }: { onTouch: () => void }) {
  const isOn = useCall((state) => state.shareOn)
  const isBusy = useCall((state) => state.shareBusy)
  return (
    <View style={styles.beside}>
      <HeaderButton
        icon={isOn ? 'screen-share-off' : 'screen-share'}
        label={t(isOn ? 'call.shareStop' : 'call.share')}
        active={isOn}
        disabled={isBusy}
        reach={6}
        onPress={() => void useCall.getState().toggleShare()}
        onTouch={onTouch}
      />
    </View>
  )
}

/** Back to the screen when it lies below, else on to a new one: going to and fro must not pile them up. */
function useWayTo(route: 'chat/[id]' | 'server/[id]', params: { id: string; name?: string }) {
  const router = useRouter()
  const navigation = useNavigation()
  return () => {
    const routes = navigation.getState()?.routes ?? []
    const below = routes.findLastIndex(
      ({ name, params: held }) => name === route && (held as { id?: string } | undefined)?.id === params.id,
    )
    if (below < 0) router.navigate({ pathname: `/${route}`, params })
    else router.dismiss(routes.length - 1 - below)
  }
}

/** Leads to where the call belongs. */
function BackToButton({ call: { scope, id, title, serverId }, onTouch }: CallHeaderProps) {
  const openChat = useWayTo('chat/[id]', { id: String(id), name: title })
  const openServer = useWayTo('server/[id]', { id: String(serverId) })
  if (scope === 'conv')
    return <HeaderButton icon="chat" label={t('call.backToChat')} onPress={openChat} onTouch={onTouch} />
  if (!serverId) return <View style={styles.button} />
  return <HeaderButton icon="hash" label={t('call.backToServer')} onPress={openServer} onTouch={onTouch} />
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', height: 60 },
  /** Keeps the title in the middle, as long as that leaves it room enough: all of it gives way first. */
  counterweight: { flexShrink: 1_000_000 },
  titles: { flexGrow: 1, flexShrink: 1, minWidth: 0, alignItems: 'center', paddingHorizontal: 6 },
  title: {
    maxWidth: '100%',
    color: colors.textHeading,
    fontFamily: fonts.bold,
    fontSize: 16,
    textAlign: 'center',
  },
  status: { color: colors.accent, fontFamily: fonts.medium, fontSize: 13 },
  calling: { color: colors.textSecondary },
  warning: { paddingBottom: 6, fontFamily: fonts.medium, fontSize: 12, textAlign: 'center' },
  interrupted: { color: callColors.troubled },
  sharing: { color: colors.accent },
  button: {
    width: BUTTON,
    height: BUTTON,
    borderRadius: BUTTON / 2,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: whiteA(0.08),
  },
  beside: { width: SPACER },
  active: { backgroundColor: colors.accent },
  disabled: { opacity: 0.5 },
})
