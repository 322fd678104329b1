import { attention } from '@/platform/device/foreground'
import { windowWork } from '@/platform/storage/windowWork'
import { accountInFront } from './accountTokens'
import { followSession } from './followSession'

const nameOf = (userId: number | null) => `tavik.looked.${userId}`
let endLook = () => {}

function noteLook(): void {
  endLook()
  if (accountInFront() !== null && attention.isActive())
    windowWork.announce(nameOf(accountInFront()), new Promise<void>((resolve) => (endLook = resolve)))
}
attention.listen(noteLook)
followSession({ begin: noteLook, end: noteLook })

/** Tells of news, unless the user looks at the same account in another window, which tells by itself. */
export function unlessSeenElsewhere(tell: () => void): void {
  if (attention.isActive()) tell()
  else void windowWork.isUnderWay(nameOf(accountInFront())).then((isSeen) => isSeen || tell())
}
