import { StyleSheet, View } from 'react-native'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { CallClock } from '@/calls/CallClock'
import type { Call } from '@/calls/callState'
import { useCall } from '@/calls/callStore'
import { dirStyle, langDir, writtenDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { OneLine } from '@/ui/text/OneLine'
import { colors, fonts, textStyles } from '@/ui/theme'
import { useLeaveScreen } from '@/ui/useLeaveScreen'
import { callColors } from '../callColors'
import { BackToButton, CallHeaderButton, RoomButton, ShareButton, SPACER, useHasRoom } from './headerParts'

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
        <CallHeaderButton
          icon="chevron-down"
          label={t('call.minimize')}
          onPress={minimize}
          onTouch={onTouch}
        />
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
  const look = [styles.status, isOutgoing && styles.calling, dirStyle(langDir())]
  if (!isOutgoing && startedAt) return <CallClock since={startedAt} style={look} />
  return <OneLine style={look}>{t(isOutgoing ? 'call.calling' : 'call.voiceConnected')}</OneLine>
}

function Warnings() {
  const isInterrupted = useCall((state) => state.interrupted)
  const isSharing = useCall((state) => state.shareOn)
  return (
    <>
      {isInterrupted && (
        <OneLine role="alert" style={[styles.warning, styles.interrupted, dirStyle(langDir())]}>
          {t('call.interrupted')}
        </OneLine>
      )}
      {isSharing && (
        <OneLine style={[styles.warning, styles.sharing, dirStyle(langDir())]}>{t('call.sharing')}</OneLine>
      )}
    </>
  )
}

/** Over a bright video coloured words need a ground of their own; over the tiles nobody sees it. */
const grounded = { paddingHorizontal: 8, borderRadius: 10, backgroundColor: `${colors.bgPrimary}80` }

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', minHeight: 60 },
  /** Keeps the title in the middle, as long as that leaves it room enough: all of it gives way first. */
  counterweight: { flexShrink: 1_000_000 },
  titles: { flexGrow: 1, flexShrink: 1, minWidth: 0, alignItems: 'center', paddingHorizontal: 6 },
  title: { ...textStyles.heading, maxWidth: '100%', color: colors.textHeading, textAlign: 'center' },
  status: { ...textStyles.note, ...grounded, fontFamily: fonts.medium, color: colors.accent },
  calling: { color: colors.textSecondary },
  warning: {
    ...textStyles.hint,
    ...grounded,
    fontFamily: fonts.medium,
    alignSelf: 'center',
    marginBottom: 6,
    textAlign: 'center',
  },
  interrupted: { color: callColors.troubled },
  sharing: { color: colors.accent },
})
