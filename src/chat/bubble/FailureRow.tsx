import type { Message } from '@/messaging/messages/records'
import { NotSent } from '../NotSent'

interface FailureRowProps {
  failures: Message[]
  onRetry?: (message: Message) => void
  onDiscard?: (message: Message) => void
}

/** Under a message of the user's own that was not sent: what can be done about it. */
export function FailureRow({ failures, onRetry, onDiscard }: FailureRowProps) {
  const isFinal = failures.every((message) => message.final)
  const retry = () => failures.filter((message) => !message.final).forEach((message) => onRetry?.(message))
  const discard = () => failures.forEach((message) => onDiscard?.(message))
  return <NotSent isFinal={isFinal} onRetry={onRetry && retry} onDiscard={onDiscard && discard} />
}
