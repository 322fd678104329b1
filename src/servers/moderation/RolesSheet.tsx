import { useState } from 'react'
import { ActivityIndicator, ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native'
import type { ServerDetail, ServerMember } from '@/core/protocol'
import { api } from '@/core/service/api'
import { isolate, writtenDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { memberName } from '@/messaging/channels/serverRecords'
import { saidDisabled } from '@/platform/views/saidDisabled'
import { BusyButton } from '@/ui/BusyButton'
import { Icon } from '@/ui/Icon'
import { Sheet, SheetTitle } from '@/ui/layers/Sheet'
import { PressRow } from '@/ui/PressRow'
import { AppText } from '@/ui/text/AppText'
import { OneLine } from '@/ui/text/OneLine'
import { textAt } from '@/ui/text/textAt'
import { colors, textStyles } from '@/ui/theme'
import { tellOutcome } from '@/ui/toast/tellOutcome'
import { toast } from '@/ui/toast/toast'
import { type RoleChoice, roleChoices } from './moderationRules'
import { modFailure } from './voiceModItems'

interface RolesSheetProps {
  serverId: number
  detail: ServerDetail | undefined
  /** Opens the sheet while given. */
  member: ServerMember | null
  myId: number | undefined
  onClose: () => void
  onChanged: () => void
}

/** Gives and takes the roles of a member. */
export function RolesSheet({ member, onClose, ...rest }: RolesSheetProps) {
  return (
    <Sheet visible={member !== null} dragToClose={false} onClose={onClose}>
      {/* An answer about one member must not hold up the next one. */}
      {member && <Roles key={member.userId} member={member} onClose={onClose} {...rest} />}
    </Sheet>
  )
}

type RolesProps = RolesSheetProps & { member: ServerMember }

function Roles({ serverId, detail, member, myId, onClose, onChanged }: RolesProps) {
  const { height } = useWindowDimensions()
  // The member is the one that opened the sheet: what has changed since is only known here.
  const [ids, setIds] = useState(member.roles)
  const [busyIds, setBusyIds] = useState<number[]>([])
  const choices = roleChoices(detail, myId, ids)
  const name = isolate(memberName(member))

  const press = async ({ role, has, editable }: RoleChoice) => {
    if (busyIds.includes(role.id)) return
    if (!editable) return toast(t('mod.roleLocked'), '🔒')
    setBusyIds((held) => [...held, role.id])
    const isDone = await tellOutcome(api.memberRole(serverId, member.userId, role.id, !has), {
      done: t(has ? 'mod.roleRemoved' : 'mod.roleAdded', { role: isolate(role.name), name }),
      icon: '✅',
      ...modFailure(),
      failed: t('mod.roleFailed'),
    })
    setBusyIds((held) => held.filter((id) => id !== role.id))
    if (!isDone) return
    setIds((held) => (has ? held.filter((id) => id !== role.id) : [...held, role.id]))
    onChanged()
  }

  return (
    <>
      <SheetTitle text={t('mod.rolesOf', { name })} />
      {choices.length ? (
        <ScrollView keyboardShouldPersistTaps="handled" style={{ maxHeight: Math.round(height * 0.55) }}>
          {choices.map((choice) => (
            <RoleRow
              key={choice.role.id}
              choice={choice}
              busy={busyIds.includes(choice.role.id)}
              onPress={() => void press(choice)}
            />
          ))}
        </ScrollView>
      ) : (
        <AppText style={styles.note}>{t('mod.noRoles')}</AppText>
      )}
      {choices.some(({ editable }) => !editable) && (
        <AppText style={styles.note}>{t('mod.rolesHint')}</AppText>
      )}
      <BusyButton look="quiet" label={t('common.close')} onPress={onClose} style={styles.close} />
    </>
  )
}

interface RoleRowProps {
  choice: RoleChoice
  busy: boolean
  onPress: () => void
}

function RoleRow({ choice: { role, has, editable }, busy, onPress }: RoleRowProps) {
  return (
    <PressRow
      role="checkbox"
      aria-checked={has}
      {...saidDisabled(!editable)}
      accessibilityLabel={role.name}
      onPress={onPress}
      style={styles.row}
    >
      <View style={[styles.box, has && styles.ticked, !editable && styles.faded]}>
        {has && <Icon name="check" size={14} color={colors.bgPrimary} strokeWidth={3.4} />}
      </View>
      <View style={[styles.color, { backgroundColor: role.color || colors.textMuted }]} />
      <OneLine style={[styles.name, !editable && styles.mutedName, textAt('left', writtenDir(role.name))]}>
        {role.name}
      </OneLine>
      {busy ? (
        <ActivityIndicator size="small" color={colors.accent} />
      ) : (
        !editable && <Icon name="lock" size={15} color={colors.textMuted} />
      )}
    </PressRow>
  )
}

const styles = StyleSheet.create({
  note: { ...textStyles.note, paddingHorizontal: 12, paddingVertical: 8, color: colors.textMuted },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 48,
    paddingHorizontal: 12,
    borderRadius: 12,
  },
  box: {
    width: 22,
    height: 22,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 7,
    borderWidth: 2,
    borderColor: colors.chMuted,
  },
  ticked: { borderColor: colors.accent, backgroundColor: colors.accent },
  faded: { opacity: 0.5 },
  color: { width: 12, height: 12, borderRadius: 6 },
  name: { ...textStyles.label, flex: 1, minWidth: 0, color: colors.textPrimary },
  mutedName: { color: colors.textMuted },
  close: { marginTop: 8, marginHorizontal: 4 },
})
