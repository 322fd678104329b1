import { apiErrorText } from '@/core/serverErrorText'
import { sessionGuard } from '@/core/sessionGuard'
import { toast } from '@/ui/toast'

/** Says how a request ended, unless another account is in front by then. */
export async function tellOutcome(
  request: Promise<unknown>,
  { done, failed }: { done?: string; failed: string },
): Promise<void> {
  const isCurrent = sessionGuard()
  try {
    await request
    if (done && isCurrent()) toast(done)
  } catch (error) {
    if (isCurrent()) toast(apiErrorText(error, failed))
  }
}
