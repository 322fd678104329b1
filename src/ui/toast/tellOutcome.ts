import { forThisSession } from '@/core/session/sessionGuard'
import type { CodeTexts } from '@/i18n/codeTexts'
import { tellFailure } from './tellFailure'
import { toast } from './toast'

interface Outcome {
  done?: string
  /** Beside `done`. */
  icon?: string
  failed: string
  failedIcon?: string
  /** What the service's codes mean here. */
  codes?: CodeTexts
}

/** Says how a request ended, unless another account is in front by then. True when it was done. */
export async function tellOutcome(
  request: Promise<unknown>,
  { done, icon, failed, failedIcon, codes }: Outcome,
): Promise<boolean> {
  try {
    await forThisSession(request)
    if (done) toast(done, icon)
    return true
  } catch (failure) {
    tellFailure(failure, failed, { icon: failedIcon, codes })
    return false
  }
}
