import type { ReactElement } from 'react'
import { StyleSheet, View } from 'react-native'
import { api } from '@/core/service/api'
import { sessionGuard } from '@/core/session/sessionGuard'
import { GROUP_ADD_ERRORS } from '@/i18n/codeTexts'
import { t, tp } from '@/i18n/text'
import { FloatingButton } from '@/ui/FloatingButton'
import { PanelTitle } from '@/ui/layers/PanelTitle'
import { SlidePanel } from '@/ui/layers/SlidePanel'
import { tellOutcome } from '@/ui/toast/tellOutcome'
import { usePicks } from './usePicks'
import { UserPicker } from './UserPicker'

interface AddMembersPanelProps {
  conversationId: number
  /** Who is in the group already. */
  memberIds: readonly number[]
  visible: boolean
  onClose: () => void
  /** All have been tried. */
  onAdded: () => void
  /** Below the friends. */
  footer: ReactElement
}

export function AddMembersPanel(props: AddMembersPanelProps) {
  const { conversationId, memberIds, visible, onClose, onAdded, footer } = props
  const { ids, toggle, clear } = usePicks()

  /** One after another, so that the group gets them in the order in which they were picked. */
  const add = async () => {
    onClose()
    const isCurrent = sessionGuard()
    for (const id of ids) {
      await tellOutcome(api.addMember(conversationId, id), {
        failed: t('info.addFailed'),
        codes: GROUP_ADD_ERRORS,
      })
      if (!isCurrent()) return
    }
    onAdded()
  }

  return (
    <SlidePanel
      visible={visible}
      full
      onClose={onClose}
      onClosed={clear}
      header={
        <View style={styles.header}>
          <PanelTitle title={t('info.addMember')} onClose={onClose} />
        </View>
      }
    >
      <UserPicker selected={ids} onToggle={toggle} exclude={memberIds} footer={footer} />
      {ids.length > 0 && (
        <FloatingButton slides label={tp('info.addN', ids.length)} onPress={() => void add()} />
      )}
    </SlidePanel>
  )
}

const styles = StyleSheet.create({
  header: { paddingHorizontal: 14, paddingBottom: 4 },
})
