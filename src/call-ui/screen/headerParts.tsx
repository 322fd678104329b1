import { router } from 'expo-router'
import { StyleSheet, View } from 'react-native'
import type { Call } from '@/calls/callState'
import { useCall } from '@/calls/callStore'
import { t } from '@/i18n/text'
import { IconButton } from '@/ui/IconButton'
import type { IconName } from '@/ui/iconPaths'
import { colors, whiteA } from '@/ui/theme'
import { useInFront } from '@/ui/useInFront'
import { useWayTo } from '@/ui/useWayTo'
import { convRoom } from '@/web-pages/world/worldRules'
import { useWorld, WORLD_FIRE } from '@/web-pages/worldAccess'

const BUTTON = 38
/** A button with the room beside it. */
export const SPACER = 46

interface CallHeaderButtonProps {
  icon: IconName
  label: string
  onPress: () => void
  onTouch: () => void
  color?: string
  active?: boolean
  disabled?: boolean
  reach?: number
}

export function CallHeaderButton({
  icon,
  label,
  onPress,
  onTouch,
  color,
  active,
  disabled,
  reach = 10,
}: CallHeaderButtonProps) {
  return (
    <IconButton
      icon={icon}
      label={label}
      size={20}
      color={active ? colors.bgPrimary : (color ?? colors.textPrimary)}
      scaleTo={0.9}
      hitSlop={reach}
      accessibilityState={{ selected: active }}
      aria-pressed={active}
      disabled={disabled}
      onPressIn={onTouch}
      onPress={onPress}
      style={[styles.button, active && styles.active, disabled && styles.disabled]}
    />
  )
}

const mayEnterRoom = ({ scope, id }: Call, can: boolean) => can && scope === 'conv' && id > 0

/** The conversation's room in the world. */
export function useHasRoom(call: Call): boolean {
  const can = useWorld((state) => state.can)
  return useCall(({ phase }) => phase === 'active') && mayEnterRoom(call, can)
}

export function RoomButton({ id, onTouch }: { id: number; onTouch: () => void }) {
  const isInFront = useInFront()
  const enter = () => {
    const { call } = useCall.getState()
    if (!isInFront() || call?.id !== id || !mayEnterRoom(call, useWorld.getState().can)) return
    router.push({ pathname: '/world', params: { id: String(convRoom(id)) } })
  }
  return (
    <View style={styles.beside}>
      <CallHeaderButton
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

export function ShareButton({ onTouch }: { onTouch: () => void }) {
  const isOn = useCall((state) => state.shareOn)
  const busy = useCall((state) => state.shareBusy)
  return (
    <View style={styles.beside}>
      <CallHeaderButton
        icon={isOn ? 'screen-share-off' : 'screen-share'}
        label={t(isOn ? 'call.shareStop' : 'call.share')}
        active={isOn}
        disabled={busy}
        reach={6}
        onPress={() => void useCall.getState().toggleShare()}
        onTouch={onTouch}
      />
    </View>
  )
}

interface BackToButtonProps {
  call: Call
  onTouch: () => void
}

/** Leads to where the call belongs. */
export function BackToButton({ call: { scope, id, title, serverId }, onTouch }: BackToButtonProps) {
  const isInFront = useInFront()
  const wayTo = useWayTo()
  const isChat = scope === 'conv'
  if (!isChat && !serverId) return <View style={styles.button} />

  function open() {
    if (!isInFront()) return
    if (isChat) wayTo({ pathname: '/chat/[id]', params: { id: String(id), name: title } })
    else wayTo({ pathname: '/server/[id]', params: { id: String(serverId) } })
  }
  const label = t(isChat ? 'call.backToChat' : 'call.backToServer')
  return <CallHeaderButton icon={isChat ? 'chat' : 'hash'} label={label} onPress={open} onTouch={onTouch} />
}

const styles = StyleSheet.create({
  button: {
    width: BUTTON,
    height: BUTTON,
    borderRadius: BUTTON / 2,
    backgroundColor: whiteA(0.08),
  },
  beside: { width: SPACER },
  active: { backgroundColor: colors.accent },
  disabled: { opacity: 0.5 },
})
