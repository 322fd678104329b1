import { useState } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import { remembered } from '@/core/remembered'
import { api } from '@/core/service/api'
import { SERVER_URL } from '@/core/service/serviceAddress'
import { serviceNow } from '@/core/serviceTime'
import { dirStyle } from '@/i18n/direction'
import { t, tp } from '@/i18n/text'
import { shareSheet } from '@/platform/otherApps/shareSheet'
import { BusyButton } from '@/ui/BusyButton'
import { Icon } from '@/ui/Icon'
import { PressScale } from '@/ui/motion/PressScale'
import { AppText } from '@/ui/text/AppText'
import { colors, fonts, textStyles } from '@/ui/theme'
import { copyText } from '@/ui/toast/copyText'
import { tellOutcome } from '@/ui/toast/tellOutcome'
import { toast } from '@/ui/toast/toast'
import { useRemembered } from '@/ui/useRemembered'
import { daysLeft } from './chatInfoRules'

interface GroupInviteBoxProps {
  conversationId: number
  groupName: string
  /** Only the owner may make a new link. */
  isOwner: boolean
}

/** The link by which anybody can join a group. */
export function GroupInviteBox({ conversationId, groupName, isOwner }: GroupInviteBoxProps) {
  const { invite, failed, resetting, reset } = useGroupInvite(conversationId)
  if (failed) return null
  const link = invite ? `${SERVER_URL}/join/${invite.code}` : ''
  const isUnknown = link === ''

  const share = () =>
    shareSheet.share(t('group.shareText', { name: groupName, link })).then(
      (way) => {
        if (way === 'copied') toast(t('group.linkCopied'), '📋')
      },
      () => {},
    )
  return (
    <View testID="group-invite" style={styles.box}>
      <View style={styles.head}>
        <Icon name="link" size={17} color={colors.accent} />
        <AppText accessibilityRole="header" side="left" style={styles.title}>
          {t('group.inviteTitle')}
        </AppText>
      </View>
      <AppText style={styles.hint}>{t('group.inviteHint')}</AppText>
      <Text selectable numberOfLines={1} style={[styles.link, dirStyle('ltr')]}>
        {link || '…'}
      </Text>
      <View style={styles.buttons}>
        <BusyButton
          label={t('common.copy')}
          icon={<Icon name="copy" size={16} color={colors.composerOnAccent} />}
          disabled={isUnknown}
          onPress={() => void copyText(link, t('group.linkCopied'))}
          style={[styles.button, isUnknown && styles.unknown]}
        />
        <BusyButton
          look="quiet"
          label={t('group.share')}
          icon={<Icon name="share" size={16} />}
          disabled={isUnknown}
          onPress={() => void share()}
          style={[styles.button, styles.share, isUnknown && styles.unknown]}
        />
      </View>
      {/* Its room is there before the link. */}
      <View style={styles.foot}>
        {invite && (
          <AppText style={styles.ends}>
            {tp('group.linkExpires', daysLeft(invite.expiresAt, serviceNow()))}
          </AppText>
        )}
        {invite && isOwner && (
          <PressScale
            accessibilityRole="button"
            hitSlop={8}
            disabled={resetting}
            onPress={reset}
            style={[styles.renew, resetting && styles.resetting]}
          >
            <Icon name="retry" size={14} color={colors.accent} />
            <AppText style={styles.renewText}>{t('group.newLink')}</AppText>
          </PressScale>
        )}
      </View>
    </View>
  )
}

const groupInvite = remembered(api.groupInvite)

function useGroupInvite(conversationId: number) {
  const { answer: invite, state, change } = useRemembered(groupInvite, conversationId)
  const [resetting, setResetting] = useState(false)

  const reset = async () => {
    setResetting(true)
    const renew = async () => {
      const renewed = await api.resetGroupInvite(conversationId)
      change(() => renewed)
    }
    await tellOutcome(renew(), {
      done: t('group.linkReset'),
      failed: t('group.linkResetFailed'),
    })
    setResetting(false)
  }
  return { invite, failed: state === 'failed', resetting, reset: () => void reset() }
}

const styles = StyleSheet.create({
  box: {
    gap: 8,
    marginTop: 12,
    marginHorizontal: 16,
    padding: 14,
    borderRadius: 16,
    backgroundColor: colors.bgTertiary,
  },
  head: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  title: { ...textStyles.label, fontFamily: fonts.semibold, flex: 1, color: colors.textHeading },
  hint: { ...textStyles.note, color: colors.textMuted },
  link: {
    ...textStyles.note,
    paddingVertical: 9,
    paddingHorizontal: 12,
    borderWidth: 1,
    borderColor: colors.border,
    borderRadius: 10,
    backgroundColor: colors.bgPrimary,
    color: colors.textPrimary,
  },
  buttons: { flexDirection: 'row', gap: 8 },
  button: { flex: 1, minHeight: 38, height: 38, gap: 6, paddingHorizontal: 6, borderRadius: 10 },
  share: { backgroundColor: colors.border },
  unknown: { opacity: 0.8 },
  foot: { flexDirection: 'row', alignItems: 'center', gap: 10, minHeight: 20 },
  ends: { ...textStyles.note, flex: 1, color: colors.textMuted },
  renew: { flexDirection: 'row', alignItems: 'center', gap: 5 },
  resetting: { opacity: 0.5 },
  renewText: { ...textStyles.note, fontFamily: fonts.semibold, color: colors.accent },
})
