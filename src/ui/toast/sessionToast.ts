import { sessionGuard } from '@/core/session/sessionGuard'
import { toast } from './toast'

/** Shows toasts to whoever is signed in now; after a change of account it keeps quiet. */
export function sessionToast(): typeof toast {
  const isCurrent = sessionGuard()
  return (...words) => {
    if (isCurrent()) toast(...words)
  }
}
