import { apiErrorText } from '@/core/service/serverErrorText'
import { t, type TextKey } from '@/i18n/text'
import { sessionToast } from '@/ui/toast/sessionToast'
import type { toast } from '@/ui/toast/toast'
import { useBusy } from '@/ui/useBusy'

type Failure = TextKey | ((error: unknown) => string)

/**
 * Runs one change of the account at a time. Its result belongs to the account that asked; the words about it
 * only to whoever still looks at that account.
 */
export function useProfileJob(failed: Failure) {
  const { busy, run } = useBusy()
  const runJob = (job: (say: typeof toast) => Promise<void>) =>
    run(async () => {
      const say = sessionToast()
      try {
        await job(say)
      } catch (error) {
        say(typeof failed === 'function' ? failed(error) : apiErrorText(error, t(failed)))
      }
    })
  return { busy, run: runJob }
}
