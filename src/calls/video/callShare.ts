import type { CallCore } from '@/calls/callCore'
import { t } from '@/i18n/text'

/** The user said no to the phone's own question. */
const REFUSED = /notallowed|denied|cancel/i

/** The user's shared screen, which only LiveKit carries. */
export function createShare(core: CallCore) {
  const { get, set } = core

  function stopped(): void {
    if (get().shareOn || get().shareBusy)
      set({ shareOn: false, shareBusy: false, notice: t('call.shareStopped') })
  }

  async function toggleShare(): Promise<void> {
    const { call, shareOn, shareBusy } = get()
    const lk = core.engine?.lk
    if (!call || shareBusy) return
    if (shareOn) {
      set({ shareOn: false })
      await lk?.setScreenShare(false).catch(() => {})
      return
    }
    if (!lk) {
      set({ notice: t('call.shareUnavailable') })
      return
    }
    const { seat } = core
    const isOurs = () => core.seat === seat && core.engine?.lk === lk
    set({ shareBusy: true })
    lk.onShareEnded = () => {
      if (isOurs() && get().shareOn) stopped()
    }
    try {
      await lk.setScreenShare(true)
      if (isOurs()) set({ shareOn: true, shareBusy: false })
      else await lk.setScreenShare(false).catch(() => {})
    } catch (error) {
      if (!isOurs()) return
      const notice = REFUSED.test(String(error)) ? get().notice : t('call.shareFailed')
      set({ shareOn: false, shareBusy: false, notice })
    }
  }

  return {
    actions: { toggleShare },
    /** LiveKit no longer holds the call, or holds it anew. */
    engineMoved: stopped,
    callChanged(): void {
      if (get().shareOn || get().shareBusy) set({ shareOn: false, shareBusy: false })
    },
  }
}
