import { memo, useEffect, useRef } from 'react'
import { type GestureResponderEvent, StyleSheet, Text, useWindowDimensions, View } from 'react-native'
import { useRedrawWhenMuteEnds } from '@/alerts/muteTimers'
import type { Server } from '@/core/protocol'
import { home } from '@/home/homeColors'
import { LateBadge } from '@/home/LateBadge'
import { endAligned, panelRow, panelRtl, panelText } from '@/home/panelSides'
import { t, tp } from '@/i18n/text'
import { badgeNum, serverRowCounts } from '@/messaging/badgeRules'
import { isMuted } from '@/messaging/muteRules'
import { Icon } from '@/ui/Icon'
import { entering, exiting } from '@/ui/motion/layoutMotion'
import { duration, easing } from '@/ui/motion/motion'
import { threshold } from '@/ui/motion/motionRules'
import { Moving } from '@/ui/motion/Moving'
import { Turn } from '@/ui/motion/Turn'
import { anchorFromEvent } from '@/ui/popover/anchor'
import type { PopoverAnchor } from '@/ui/popover/popoverPlacement'
import { PressRow } from '@/ui/PressRow'
import { onRightClick } from '@/ui/rightClick'
import { Highlight } from '@/ui/text/Highlight'
import { OneLine } from '@/ui/text/OneLine'
import { colors, fonts, textStyles } from '@/ui/theme'
import { VerifiedBadge } from '@/ui/VerifiedBadge'
import { RowDetail } from './RowDetail'
import { ServerDot } from './ServerDot'
import type { HomeVoiceChannel, ServerVoice } from './serverVoiceRules'
import { StarButton } from './StarButton'
import { Eq, Faces, VoiceChip } from './VoiceMarks'

const detailIn = entering({
  opacity: { from: 0, to: 1, run: { duration: duration.short, easing: easing.out } },
})
const detailOut = exiting({ opacity: { from: 1, to: 0, run: { duration: 120, easing: easing.out } } })

interface ServerRowProps {
  server: Server
  voice: ServerVoice | null
  /** 0 when nobody is, or nobody knows. */
  online: number
  expanded: boolean
  favorite: boolean
  onToggle: (serverId: number) => void
  /** Hears of a row that has just opened. */
  onOpened: (row: View) => void
  onFavorite: (serverId: number) => void
  onMenu: (server: Server, anchor: PopoverAnchor) => void
  onEnter: (server: Server) => void
  onJoinVoice: (server: Server, channel: HomeVoiceChannel, connect: boolean | null) => void
  /** The voice channel that is being joined. */
  joiningId: number | null
}

/** A server in the list, with who talks there; opened, it shows its voice channels. */
export const ServerRow = memo(function ServerRow(props: ServerRowProps) {
  const { server, voice, expanded, favorite, onToggle, onFavorite, onMenu } = props
  const { onOpened, onEnter, onJoinVoice, joiningId } = props
  const row = useRef<View>(null)
  const wasExpanded = useRef(expanded)
  useEffect(() => {
    if (expanded && !wasExpanded.current && row.current) onOpened(row.current)
    wasExpanded.current = expanded
  }, [expanded, onOpened])
  useRedrawWhenMuteEnds(server.mutedUntil)
  const openMenu = (event: GestureResponderEvent) => onMenu(server, anchorFromEvent(event))
  const ground = expanded ? home.openBg : colors.bgSecondary
  return (
    <View ref={row} style={styles.row}>
      <Highlight on={expanded} color={home.openBg} radius={12} />
      <View style={[styles.top, { flexDirection: panelRow() }]}>
        <View style={styles.grow} {...onRightClick(openMenu)}>
          <PressRow
            testID="server-row"
            accessibilityRole="button"
            aria-expanded={expanded}
            accessibilityLabel={server.name}
            accessibilityHint={t('srv.rowHint')}
            delayLongPress={threshold.longPressMs}
            onPress={() => onToggle(server.id)}
            onLongPress={openMenu}
            style={[styles.press, { flexDirection: panelRow() }]}
          >
            <TopLine {...props} ground={ground} />
          </PressRow>
        </View>
        <StarButton favorite={favorite} onPress={() => onFavorite(server.id)} />
      </View>
      {voice && <VoiceLine voice={voice} ring={ground} />}
      {expanded && (
        <Moving entering={detailIn} exiting={detailOut}>
          <RowDetail server={server} onEnter={onEnter} onJoinVoice={onJoinVoice} joiningId={joiningId} />
        </Moving>
      )}
    </View>
  )
})

function TopLine({ server, online, expanded, ground }: ServerRowProps & { ground: string }) {
  const { unread, mentions } = serverRowCounts(server)
  const stands = unread > 0 || mentions > 0 || expanded
  return (
    <>
      <View>
        <ServerDot server={server} />
        <LateBadge
          visible={unread > 0}
          value={null}
          style={[styles.dotPlace, panelRtl() ? styles.left : styles.right]}
        >
          <View style={[styles.unreadDot, { borderColor: ground }]} />
        </LateBadge>
      </View>
      <View style={styles.words}>
        <View style={[styles.line, { flexDirection: panelRow() }]}>
          <OneLine style={[styles.name, stands && styles.standing, endAligned(server.name)]}>
            {server.name}
          </OneLine>
          {server.isVerified && <VerifiedBadge size={14} />}
          {isMuted(server.mutedUntil) && (
            <View role="img" aria-label={t('srv.muted')}>
              <Icon name="bell-off" size={13} color={colors.textMuted} />
            </View>
          )}
        </View>
        <View style={[styles.line, { flexDirection: panelRow() }]}>
          {online > 0 && <View style={styles.onlineDot} />}
          <OneLine style={[styles.sub, panelText()]}>
            {online > 0 ? t('srv.online', { n: online }) : tp('srv.members', server.memberCount)}
          </OneLine>
        </View>
      </View>
      <LateBadge visible={mentions > 0} value={mentions} style={styles.pill}>
        <Text allowFontScaling={false} aria-label={t('chat.mentionTitle')} style={styles.count}>
          {`@${badgeNum(mentions)}`}
        </Text>
      </LateBadge>
      <LateBadge visible={unread > 0} value={unread} style={[styles.pill, styles.unreadPill]}>
        <Text allowFontScaling={false} aria-label={tp('srv.newMessages', unread)} style={styles.count}>
          {badgeNum(unread)}
        </Text>
      </LateBadge>
      <Turn turned={expanded}>
        <Icon name="chevron-down" size={16} color={colors.textMuted} />
      </Turn>
    </>
  )
}

/** Under the words of the row. */
function VoiceLine({ voice, ring }: { voice: ServerVoice; ring: string }) {
  const narrow = useWindowDimensions().width < NARROW
  const indent = { [panelRtl() ? 'paddingRight' : 'paddingLeft']: narrow ? EDGE : UNDER_WORDS }
  const faces = voice.people.map(({ userId, name, avatar }) => ({ id: userId, name, avatar }))
  return (
    <View style={[styles.voice, { flexDirection: panelRow() }, indent]}>
      <Eq />
      {voice.together && <VoiceChip />}
      <OneLine style={[styles.inVoice, panelText()]}>{t('srv.inVoice', { n: faces.length })}</OneLine>
      <Faces faces={faces} total={faces.length} ring={ring} />
    </View>
  )
}

const EDGE = 12
const UNDER_WORDS = 64
/** Below this width the line about voice needs all of the row. */
const NARROW = 384

const styles = StyleSheet.create({
  row: { marginHorizontal: 8, borderRadius: 12 },
  grow: { flex: 1, minWidth: 0 },
  top: { alignItems: 'center', paddingHorizontal: 4 },
  press: {
    alignItems: 'center',
    gap: 12,
    minHeight: 60,
    paddingVertical: 8,
    paddingHorizontal: 8,
    borderRadius: 12,
    userSelect: 'none',
  },
  dotPlace: { position: 'absolute', top: -4 },
  left: { left: -5 },
  right: { right: -5 },
  unreadDot: { width: 16, height: 16, borderRadius: 8, borderWidth: 2.5, backgroundColor: colors.unread },
  words: { flex: 1, minWidth: 0, gap: 1 },
  line: { alignItems: 'center', gap: 5 },
  name: { ...textStyles.label, fontFamily: fonts.bold, flexShrink: 1, color: colors.textPrimary },
  standing: { color: colors.textHeading, fontFamily: fonts.extrabold },
  onlineDot: { width: 6, height: 6, borderRadius: 3, backgroundColor: home.ink },
  sub: { ...textStyles.note, flexShrink: 1, color: colors.textSecondary },
  pill: {
    minWidth: 20,
    height: 20,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 6,
    borderRadius: 10,
    backgroundColor: colors.unread,
  },
  unreadPill: { marginHorizontal: -4 },
  count: { ...textStyles.tiny, fontFamily: fonts.bold, color: colors.unreadText, marginTop: 2 },
  voice: {
    alignItems: 'center',
    gap: 8,
    height: 30,
    marginTop: -4,
    marginBottom: 6,
    paddingHorizontal: EDGE,
  },
  inVoice: { ...textStyles.hint, fontFamily: fonts.semibold, flex: 1, color: home.ink },
})
