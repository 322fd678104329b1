import { useEffect, useState } from 'react'
import { StyleSheet } from 'react-native'
import { Avatar } from '@/avatars/Avatar'
import type { BlockedPerson } from '@/core/protocol'
import { isolate, isolateLtr } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { loadBlocked, unblockUser, useBlocked } from '@/messaging/people/blocked'
import { LoadFailed } from '@/ui/LoadFailed'
import { RowButton } from '@/ui/RowButton'
import { AppText } from '@/ui/text/AppText'
import { colors, textStyles } from '@/ui/theme'
import { tellOutcome } from '@/ui/toast/tellOutcome'
import { Card } from '../kit/Card'
import { EntryRow } from '../kit/EntryRow'

const unblock = (id: number, name: string) =>
  tellOutcome(unblockUser(id), {
    done: t('block.unblocked', { name: isolate(name) }),
    failed: t('block.failed'),
  })

function BlockedRow({ user }: { user: BlockedPerson }) {
  const { id, username, displayName, avatar } = user
  const name = displayName || username || ''
  return (
    <EntryRow
      mark={<Avatar name={name} id={id} uri={avatar} size="sm" />}
      name={name}
      note={username ? isolateLtr(`@${username}`) : ''}
    >
      <RowButton look="quiet" text={t('block.unblock')} onPress={() => void unblock(id, name)} />
    </EntryRow>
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
          <AppText style={styles.empty}>{isLoaded ? t('sec.blockedEmpty') : '…'}</AppText>
        ))}
    </Card>
  )
}

const styles = StyleSheet.create({
  empty: { ...textStyles.note, padding: 16, color: colors.textMuted },
})
