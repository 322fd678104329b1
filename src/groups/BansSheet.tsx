import { useEffect, useState } from 'react'
import { ActivityIndicator, ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native'
import { Avatar } from '@/avatars/Avatar'
import { PersonLine } from '@/avatars/PersonLine'
import type { Path } from '@/core/protocol'
import { Sheet, SheetTitle } from '@/ui/layers/Sheet'
import { RowButton } from '@/ui/RowButton'
import { EmptyText } from '@/ui/text/EmptyText'
import { colors } from '@/ui/theme'
import { toast } from '@/ui/toast/toast'
import { useLatest } from '@/ui/useLatest'

interface BannedOne {
  id: number
  name: string
  about: string
  avatar: Path | null
}

interface BansSheetProps {
  visible: boolean
  onClose: () => void
  texts: { title: string; empty: string; lift: string }
  load: () => Promise<BannedOne[]>
  /** How many are shown at a time; all when left out. */
  most?: number
  failureText: (failure: unknown) => string
  /** true when they may come back. */
  lift: (id: number) => Promise<boolean>
}

/** The people who are shut out of a group or a server, and the way to let them in again. */
export function BansSheet({ visible, onClose, texts, load, most, failureText, lift }: BansSheetProps) {
  const { height } = useWindowDimensions()
  const [bans, setBans] = useState<BannedOne[] | null>(null)
  /** Whose row waits for the answer. */
  const [lifting, setLifting] = useState<number | null>(null)
  const ask = useLatest(load)
  const giveUp = useLatest((failure: unknown) => {
    onClose()
    toast(failureText(failure))
  })

  useEffect(() => {
    if (!visible) return
    let isWanted = true
    setBans(null)
    ask().then(
      (list) => isWanted && setBans(list),
      (failure: unknown) => isWanted && giveUp(failure),
    )
    return () => {
      isWanted = false
    }
  }, [visible, ask, giveUp])

  const liftBan = async (id: number) => {
    setLifting(id)
    if (await lift(id)) setBans((held) => held && held.filter((ban) => ban.id !== id))
    setLifting(null)
  }

  return (
    <Sheet visible={visible} onClose={onClose} dragToClose={!bans?.length}>
      <SheetTitle text={texts.title} />
      {bans === null && <ActivityIndicator color={colors.accent} style={styles.waiting} />}
      {bans?.length === 0 && <EmptyText>{texts.empty}</EmptyText>}
      <ScrollView keyboardShouldPersistTaps="handled" style={{ maxHeight: Math.round(height * 0.6) }}>
        {bans?.slice(0, most).map(({ id, name, about, avatar }) => (
          <View key={id} testID="banned" style={styles.row}>
            <PersonLine avatar={<Avatar name={name} id={id} uri={avatar} />} name={name} about={about} />
            <RowButton
              text={texts.lift}
              busy={id === lifting}
              disabled={lifting !== null}
              onPress={() => void liftBan(id)}
            />
          </View>
        ))}
      </ScrollView>
    </Sheet>
  )
}

const styles = StyleSheet.create({
  waiting: { paddingVertical: 28 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 12, height: 60, paddingHorizontal: 12 },
})
