import { useState } from 'react'
import { AuthButton } from '@/auth/AuthButton'
import { authColors } from '@/auth/authColors'
import { AuthError } from '@/auth/AuthError'
import { AuthNote } from '@/auth/AuthNote'
import { type GateProps, useFlowBusy } from '@/auth/flow/flowKit'
import { comeBackEnds, type ComeBackStep, formatDay } from '@/auth/removalRules'
import { api } from '@/core/service/api'
import { parseUtc } from '@/i18n/format'
import { getLang } from '@/i18n/language'
import { t } from '@/i18n/text'
import { Icon } from '@/ui/Icon'

function comeBackNote({ kind, deleteAfter }: ComeBackStep): string {
  if (kind === 'reactivate') return t('comeBack.reactivateInfo')
  const date = formatDay(parseUtc(deleteAfter), getLang())
  return date ? t('comeBack.restoreInfo', { date }) : t('comeBack.restoreInfoUndated')
}

/** Turns a disabled account back on, or keeps one from being deleted. */
export function ComeBackForm({ step, opts, kit, onDone }: GateProps<ComeBackStep>) {
  const { busy, run } = useFlowBusy(kit)
  const [error, setError] = useState<string | null>(null)
  const restore = step.kind === 'restore'
  const icon = restore ? 'retry' : 'user-check'

  const comeBack = () =>
    run(async () => {
      setError(null)
      try {
        const reply = await api.comeBack(step.kind, step.ticket)
        setError((await kit.finish(reply, opts)) ?? null)
      } catch (failure) {
        if (!kit.mounted() || kit.takeGate(failure, opts)) return
        if (comeBackEnds(failure)) onDone(kit.errorText(failure))
        else setError(kit.errorText(failure))
      }
    })

  return (
    <>
      <AuthNote tone="amber" icon={icon} text={comeBackNote(step)} />
      <AuthError text={error} />
      <AuthButton
        label={t(restore ? 'comeBack.restore' : 'comeBack.reactivate')}
        icon={<Icon name={icon} size={18} color={authColors.onButton} />}
        busy={busy}
        onPress={comeBack}
      />
    </>
  )
}
