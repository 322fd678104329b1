import { useEffect, useState } from 'react'
import { ActivityIndicator, ScrollView, StyleSheet, Text, useWindowDimensions, View } from 'react-native'
import { Avatar } from '@/avatars/Avatar'
import { tellOutcome } from '@/chat/chat-menu/tellOutcome'
import { api } from '@/core/api'
import type { ServerBan } from '@/core/protocol'
import { apiErrorText } from '@/core/serverErrorText'
import { SERVER_ERRORS } from '@/i18n/codeTexts'
import { dirStyle, langDir, writtenDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { Sheet } from '@/ui/layers/Sheet'
import { OneLine } from '@/ui/OneLine'
import { PressScale } from '@/ui/PressScale'
import { textAt } from '@/ui/textAt'
import { colors, fonts } from '@/ui/theme'
import { toast } from '@/ui/toast'
import { useLatest } from '@/ui/usePresence'

/** The rows are all drawn. */
const SHOWN = 50

interface BansSheetProps {
  serverId: number
  visible: boolean
  onClose: () => void
}

/** The people who are shut out of a server, and the way to let them in again. */
export function BansSheet({ serverId, visible, onClose }: BansSheetProps) {
  const { height } = useWindowDimensions()
  const [bans, setBans] = useState<ServerBan[] | null>(null)
  const close = useLatest(onClose)

  useEffect(() => {
    if (!visible) return
    let isWanted = true
    setBans(null)
    api.serverBans(serverId).then(
      (list) => isWanted && setBans(list),
      (failure: unknown) => {
        if (!isWanted) return
        close()
        toast(apiErrorText(failure, t('srv.error'), SERVER_ERRORS))
      },
    )
    return () => {
      isWanted = false
    }
  }, [visible, serverId, close])

  const lift = async ({ userId }: ServerBan) => {
    const isDone = await tellOutcome(api.serverUnban(serverId, userId), {
      done: t('srv.manage.unbanned'),
      failed: t('srv.error'),
      codes: SERVER_ERRORS,
    })
    if (isDone) setBans((held) => held && held.filter((ban) => ban.userId !== userId))
  }

  return (
    <Sheet visible={visible} onClose={onClose} dragToClose={!bans?.length}>
      <Text accessibilityRole="header" style={[styles.title, textAt('left', langDir())]}>
        {t('srv.manage.bans')}
      </Text>
      {bans === null && <ActivityIndicator color={colors.accent} style={styles.waiting} />}
      {bans?.length === 0 && (
        <Text style={[styles.empty, dirStyle(langDir())]}>{t('srv.manage.bansEmpty')}</Text>
      )}
      <ScrollView style={{ maxHeight: Math.round(height * 0.6) }}>
        {bans?.slice(0, SHOWN).map((ban) => (
          <BanRow key={ban.userId} ban={ban} onLift={() => void lift(ban)} />
        ))}
      </ScrollView>
    </Sheet>
  )
}

function BanRow({ ban, onLift }: { ban: ServerBan; onLift: () => void }) {
  const { userId, username, displayName, avatar, reason } = ban
  const name = displayName || username
  const about = reason || `@${username}`
  return (
    <View style={styles.row}>
      <Avatar name={name} id={userId} uri={avatar} />
      <View style={styles.words}>
        <OneLine style={[styles.name, textAt('left', writtenDir(name))]}>{name}</OneLine>
        <OneLine style={[styles.about, textAt('left', writtenDir(about))]}>{about}</OneLine>
      </View>
      <PressScale accessibilityRole="button" onPress={onLift} style={styles.lift}>
        <Text numberOfLines={1} style={styles.liftText}>
          {t('srv.manage.unban')}
        </Text>
      </PressScale>
    </View>
  )
}

const styles = StyleSheet.create({
  title: {
    paddingHorizontal: 12,
    paddingBottom: 8,
    color: colors.textHeading,
    fontFamily: fonts.bold,
    fontSize: 17,
    lineHeight: 28,
  },
  waiting: { paddingVertical: 28 },
  empty: {
    paddingVertical: 24,
    paddingHorizontal: 16,
    color: colors.textMuted,
    fontFamily: fonts.regular,
    fontSize: 14,
    lineHeight: 24,
    textAlign: 'center',
  },
  row: { flexDirection: 'row', alignItems: 'center', gap: 12, height: 60, paddingHorizontal: 12 },
  words: { flex: 1, minWidth: 0 },
  name: { color: colors.textHeading, fontFamily: fonts.semibold, fontSize: 15, lineHeight: 24 },
  about: { color: colors.textMuted, fontFamily: fonts.regular, fontSize: 12.5, lineHeight: 20 },
  lift: {
    height: 34,
    justifyContent: 'center',
    paddingHorizontal: 14,
    borderRadius: 17,
    backgroundColor: colors.accentSoft,
  },
  liftText: { color: colors.accent, fontFamily: fonts.semibold, fontSize: 13 },
})
