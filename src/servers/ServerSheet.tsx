import { router } from 'expo-router'
import { useState } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import type { Server, ServerDetail } from '@/core/protocol'
import { absoluteUrl } from '@/core/service/serviceAddress'
import { ServerMenuItem } from '@/home/servers/ServerMenuItem'
import { ServerMutePage } from '@/home/servers/ServerMutePage'
import { serverMuteHint } from '@/home/servers/serverMuteRules'
import { SERVER_ERRORS } from '@/i18n/codeTexts'
import { inviteShareVars, isolate, langDir, outgoingText, writtenDir } from '@/i18n/direction'
import { t, tp } from '@/i18n/text'
import { useChannels } from '@/messaging/channels/channelsStore'
import { can, P } from '@/messaging/channels/permissionRules'
import { useChat } from '@/messaging/chats/chatStore'
import { isMuted } from '@/messaging/muteRules'
import { shareSheet } from '@/platform/otherApps/shareSheet'
import { ConfirmDialog } from '@/ui/layers/ConfirmDialog'
import { Sheet, SheetPages } from '@/ui/layers/Sheet'
import { PressScale } from '@/ui/motion/PressScale'
import { AppText } from '@/ui/text/AppText'
import { OneLine } from '@/ui/text/OneLine'
import { textAt } from '@/ui/text/textAt'
import { colors, textStyles } from '@/ui/theme'
import { copyText } from '@/ui/toast/copyText'
import { tellOutcome } from '@/ui/toast/tellOutcome'
import { toast } from '@/ui/toast/toast'
import { ServerLogo } from './ServerLogo'
import { useViewAfterSheet } from './useViewAfterSheet'

interface ServerSheetProps {
  visible: boolean
  server: Server | ServerDetail
  hasUnread: boolean
  onClose: () => void
}

const told = () => ({ failed: t('srv.error'), codes: SERVER_ERRORS })

/** What concerns a server as a whole. */
export function ServerSheet({ visible, server, hasUnread, onClose }: ServerSheetProps) {
  const [page, setPage] = useState<'main' | 'mute'>('main')
  const [leaving, setLeaving] = useState(false)
  const picture = useViewAfterSheet()
  const mute = (minutes: number | null) => {
    onClose()
    void tellOutcome(useChannels.getState().muteServer(server.id, minutes), told())
  }
  return (
    <>
      <Sheet
        visible={visible}
        onClose={onClose}
        onClosed={() => {
          setPage('main')
          picture.onClosed()
        }}
      >
        <SheetPages pageKey={page} direction={page === 'main' ? 'back' : 'forward'}>
          {page === 'mute' ? (
            <ServerMutePage onBack={() => setPage('main')} onPick={mute} />
          ) : (
            <MainPage
              server={server}
              hasUnread={hasUnread}
              onClose={onClose}
              onView={picture.view}
              onMute={() => setPage('mute')}
              onUnmute={() => mute(0)}
              onLeave={() => setLeaving(true)}
            />
          )}
        </SheetPages>
      </Sheet>
      <LeaveDialog visible={leaving} server={server} onDone={() => setLeaving(false)} />
    </>
  )
}

interface MainPageProps {
  server: Server | ServerDetail
  hasUnread: boolean
  onClose: () => void
  onView: (uri: string) => void
  onMute: () => void
  onUnmute: () => void
  onLeave: () => void
}

function MainPage({ server, hasUnread, onClose, onView, onMute, onUnmute, onLeave }: MainPageProps) {
  const isOwner = useChat(({ user }) => user?.id === server.ownerId)
  const { id, name, inviteCode: code } = server
  const mayManage = 'channels' in server && can(server, P.MANAGE_SERVER)
  const params = { id: String(id) }
  const andClose = (act: () => unknown) => () => {
    onClose()
    act()
  }
  return (
    <View>
      <ServerMenuHead server={server} onView={(uri) => andClose(() => onView(uri))()} />
      {code && <InviteCode code={code} />}
      <ServerMenuItem
        icon="double-check"
        label={t('srv.markRead')}
        disabled={!hasUnread}
        onPress={andClose(() => tellOutcome(useChannels.getState().markServerRead(id), told()))}
      />
      {code && (
        <>
          <ServerMenuItem
            icon="copy"
            label={t('srv.copyInvite')}
            onPress={andClose(() => copyText(code, t('srv.inviteCopied')))}
          />
          <ServerMenuItem
            icon="share"
            label={t('srv.shareInvite')}
            onPress={andClose(() => shareCode(name, code))}
          />
        </>
      )}
      <ServerMenuItem
        icon="users"
        label={t('srv.manage.members')}
        onPress={andClose(() => router.push({ pathname: '/server-members', params }))}
      />
      {mayManage && (
        <ServerMenuItem
          icon="settings"
          label={t('srv.manage.settings')}
          onPress={andClose(() => router.push({ pathname: '/server-settings', params }))}
        />
      )}
      {isMuted(server.mutedUntil) ? (
        <ServerMenuItem
          icon="bell"
          label={t('srv.unmute')}
          hint={serverMuteHint(server.mutedUntil)}
          onPress={onUnmute}
        />
      ) : (
        <ServerMenuItem icon="bell-off" label={t('srv.mute')} more onPress={onMute} />
      )}
      {!isOwner && <ServerMenuItem icon="logout" label={t('srv.leave')} danger onPress={andClose(onLeave)} />}
    </View>
  )
}

async function shareCode(name: string, code: string): Promise<void> {
  const text = outgoingText(t('srv.shareText', inviteShareVars(name, code)), langDir() === 'rtl')
  const how = await shareSheet.share(text).catch(() => null)
  if (how === 'copied') toast(t('common.copied'), '📋')
}

interface ServerMenuHeadProps {
  server: Server
  onView: (uri: string) => void
}

function ServerMenuHead({ server, onView }: ServerMenuHeadProps) {
  const { name, icon, memberCount } = server
  const uri = absoluteUrl(icon)
  const logo = <ServerLogo server={server} size={52} />
  return (
    <View style={styles.head}>
      {uri ? (
        <PressScale
          scaleTo={0.94}
          accessibilityRole="button"
          accessibilityLabel={t('info.viewPicture')}
          onPress={() => onView(uri)}
        >
          {logo}
        </PressScale>
      ) : (
        logo
      )}
      <View style={styles.words}>
        <OneLine style={[styles.name, textAt('left', writtenDir(name))]}>{name}</OneLine>
        {memberCount > 0 && (
          <OneLine style={[styles.members, textAt('left', langDir())]}>
            {tp('chat.memberCount', memberCount)}
          </OneLine>
        )}
      </View>
    </View>
  )
}

/** More letters would not stand in one line of a browser, which has no smaller type for them. */
const SHORT_CODE = 10

function InviteCode({ code }: { code: string }) {
  return (
    <View style={styles.invite}>
      <AppText style={styles.inviteLabel}>{t('srv.inviteCode')}</AppText>
      <Text
        testID="invite-code"
        selectable
        numberOfLines={1}
        adjustsFontSizeToFit
        style={[styles.code, code.length > SHORT_CODE && styles.longCode]}
      >
        {code}
      </Text>
    </View>
  )
}

interface LeaveDialogProps {
  visible: boolean
  server: Server
  onDone: () => void
}

function LeaveDialog({ visible, server: { id, name }, onDone }: LeaveDialogProps) {
  const leave = () => {
    onDone()
    void tellOutcome(useChannels.getState().leaveServer(id), {
      done: t('srv.left'),
      failed: t('srv.leaveFailed'),
      codes: SERVER_ERRORS,
    })
  }
  return (
    <ConfirmDialog
      visible={visible}
      danger
      title={t('srv.leave')}
      message={t('srv.leaveConfirm', { name: isolate(name) })}
      confirmLabel={t('srv.leaveBtn')}
      onConfirm={leave}
      onCancel={onDone}
    />
  )
}

const styles = StyleSheet.create({
  head: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    paddingHorizontal: 12,
    paddingTop: 4,
    paddingBottom: 12,
  },
  words: { flex: 1, minWidth: 0 },
  name: { ...textStyles.title, color: colors.textHeading },
  members: { ...textStyles.note, color: colors.textMuted },
  invite: {
    alignItems: 'center',
    marginHorizontal: 4,
    marginBottom: 8,
    paddingVertical: 10,
    paddingHorizontal: 12,
    borderRadius: 14,
    backgroundColor: colors.bgTertiary,
  },
  inviteLabel: { ...textStyles.hint, color: colors.textMuted },
  code: { ...textStyles.display, color: colors.accent, letterSpacing: 3 },
  longCode: { ...textStyles.heading, letterSpacing: 1 },
})
