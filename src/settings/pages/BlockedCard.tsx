import { useEffect, useState } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import { Avatar } from '@/avatars/Avatar'
import { dirStyle, isolate, langDir, writtenDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { type BlockedUser, loadBlocked, unblockUser, useBlocked } from '@/messaging/people/blocked'
import { LoadFailed } from '@/ui/LoadFailed'
import { PressScale } from '@/ui/motion/PressScale'
import { OneLine } from '@/ui/text/OneLine'
import { textAt } from '@/ui/text/textAt'
import { colors, fonts, textStyles } from '@/ui/theme'
import { tellOutcome } from '@/ui/toast/tellOutcome'
import { Card } from '../kit/Card'

const unblock = (id: number, name: string) =>
  tellOutcome(unblockUser(id), {
    done: t('block.unblocked', { name: isolate(name) }),
    failed: t('block.failed'),
  })

function BlockedRow({ user }: { user: BlockedUser }) {
  const { id, username, displayName, avatar } = user
  const name = displayName || username || ''
  return (
    <View style={styles.row}>
      <Avatar name={name} id={id} uri={avatar} size="sm" />
      <View style={styles.texts}>
        <OneLine style={[styles.name, textAt('left', writtenDir(name))]}>{name}</OneLine>
        {Boolean(username) && (
          <OneLine style={[styles.handle, textAt('left', 'ltr')]}>{`@${username}`}</OneLine>
        )}
      </View>
      <PressScale accessibilityRole="button" onPress={() => void unblock(id, name)} style={styles.button}>
        <Text style={[styles.buttonText, dirStyle(langDir())]}>{t('block.unblock')}</Text>
      </PressScale>
    </View>
  )
}

export function BlockedCard() {
  const list = useBlocked((state) => state.list)
  const isLoaded = useBlocked((state) => state.loaded)
  const [hasFailed, setFailed] = useState(false)
  const load = () => void loadBlocked(true).then((isDone) => setFailed(!isDone))
  useEffect(load, [])
  const retry = () => {
    setFailed(false)
    load()
  }

  return (
    <Card title={t('sec.blocked')}>
      {list.map((user) => (
        <BlockedRow key={user.id} user={user} />
      ))}
      {list.length === 0 &&
        (hasFailed ? (
          <LoadFailed text={t('sec.loadFailed')} onRetry={retry} />
        ) : (
          <Text style={[styles.empty, dirStyle(langDir())]}>{isLoaded ? t('sec.blockedEmpty') : '…'}</Text>
        ))}
    </Card>
  )
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 58,
    paddingHorizontal: 14,
    paddingVertical: 8,
  },
  texts: { flex: 1, minWidth: 0 },
  name: { ...textStyles.label, color: colors.textPrimary },
  handle: { ...textStyles.note, color: colors.textMuted },
  button: {
    height: 34,
    justifyContent: 'center',
    paddingHorizontal: 12,
    borderRadius: 10,
    backgroundColor: colors.bgTertiary,
  },
  buttonText: { ...textStyles.note, fontFamily: fonts.medium, color: colors.textPrimary },
  empty: { ...textStyles.note, padding: 16, color: colors.textMuted },
})
