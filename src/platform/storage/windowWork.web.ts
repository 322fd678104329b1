import type { WindowWork } from '@/platform/types'

/** Only secure pages have them; the others go without. */
const locks = typeof navigator === 'undefined' ? undefined : (navigator.locks as LockManager | undefined)

export const windowWork: WindowWork = {
  announce(name, work) {
    locks?.request(name, { mode: 'shared' }, () => work).catch(() => {})
  },
  async finished(name) {
    await locks?.request(name, () => {})
    return true
  },
  async isUnderWay(name) {
    const all = await locks?.query().catch(() => null)
    return all?.held?.some((lock) => lock.name === name) ?? false
  },
  inTurn(name, work) {
    if (locks) locks.request(name, work).catch(() => {})
    else void work()
  },
}
