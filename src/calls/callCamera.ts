import { t } from '@/i18n/text'
import type { CallCore } from './callCore'
import type { CallActions } from './callState'

type CameraAction = 'toggleCamera' | 'toggleShare' | 'flipCamera'

/** The user's camera and shared screen. No engine carries pictures yet. */
export function createCamera({ get, set }: CallCore) {
  async function startCamera(): Promise<boolean> {
    if (get().call) set({ notice: t('call.camMissing') })
    return false
  }

  const actions: Pick<CallActions, CameraAction> = {
    async toggleCamera() {
      await startCamera()
    },
    async toggleShare() {
      if (get().call) set({ notice: t('call.shareUnavailable') })
    },
    async flipCamera() {},
  }
  return { startCamera, actions }
}
