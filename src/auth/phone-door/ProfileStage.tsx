import { StyleSheet } from 'react-native'
import { AuthButton, AuthLink } from '@/auth/AuthButton'
import { authColors } from '@/auth/authColors'
import { AuthError } from '@/auth/AuthError'
import { AuthNote } from '@/auth/AuthNote'
import { useFlowBusy } from '@/auth/flow/flowKit'
import { refusalOf } from '@/auth/refusal'
import { AccountFields } from '@/auth/sign-up/AccountFields'
import { VerifiedNumber } from '@/auth/VerifiedNumber'
import type { SignupTicket } from '@/core/protocol'
import { isolate, isolateLtr } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { Icon } from '@/ui/Icon'
import type { PhoneStageProps } from './phoneStageProps'
import { ticketGone } from './ticketGone'

function invitationOf({ username, displayName }: NonNullable<SignupTicket['invitedBy']>): string {
  return t('auth.invitedBy', { name: isolate(displayName || username), user: isolateLtr(`@${username}`) })
}

/** Makes an account with the confirmed number. */
export function ProfileStage({ flow, dispatch, go, kit, form }: PhoneStageProps) {
  const { ticket, message } = flow
  const { busy, run } = useFlowBusy(kit)
  const tell = (text: string | null) => dispatch({ type: 'told', message: text })

  const create = () =>
    void run(async () => {
      if (!ticket) return
      tell(null)
      if (!form.mayBeSent()) return
      const { password } = form
      try {
        const reply = await form.register({ signupTicket: ticket.signupTicket })
        tell((await kit.finish(reply, { password, toast: t('auth.signupDone') })) ?? null)
      } catch (failure) {
        if (!kit.mounted() || kit.takeGate(failure) || ticketGone(failure, dispatch)) return
        const text = kit.errorText(failure)
        if (refusalOf(failure).code === 'invite_required') dispatch({ type: 'inviteNeeded', message: text })
        else if (!form.takeRefusal(failure, text)) tell(text)
      }
    })

  return (
    <>
      <VerifiedNumber phone={ticket?.phone} onEdit={() => go('phone')} />
      {ticket?.invitedBy && (
        <AuthNote tone="violet" icon="ticket" text={invitationOf(ticket.invitedBy)} style={styles.note} />
      )}
      <AccountFields
        form={form}
        busy={busy}
        nameFirst={false}
        nameLabel={t('auth.yourName')}
        namePh={t('auth.yourNamePh')}
        onSubmit={create}
      />
      <AuthError text={message} />
      <AuthButton
        label={t('auth.createBtn')}
        icon={<Icon name="user-plus" size={18} color={authColors.onButton} />}
        busy={busy}
        onPress={create}
      />
      <AuthLink label={t('common.back')} disabled={busy} onPress={() => go('choice')} />
    </>
  )
}

const styles = StyleSheet.create({
  note: { marginTop: 18, marginBottom: 0 },
})
