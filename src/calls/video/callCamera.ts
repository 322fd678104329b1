import { Dimensions } from 'react-native'
import type { CallCore } from '@/calls/callCore'
import { type CallActions, type CallState, DEFAULT_CAM_ASPECT } from '@/calls/callState'
import type { PictureEngine } from '@/calls/engine/engineTypes'
import { getPrefs } from '@/core/prefs'
import { getSocket } from '@/core/service/socket'
import { t } from '@/i18n/text'
import { TavikVideo } from '@/platform/camera/tavikVideo'
import { foreground } from '@/platform/device/foreground'
import { untilInFront } from '@/platform/device/untilInFront'
import { askCamera } from '@/platform/otherApps/askPermissions'
import { CameraUplink } from './cameraUplink'
import { uprightAspect } from './fitRules'

function isLandscape(): boolean {
  const { width, height } = Dimensions.get('window')
  return width > height
}

/** The user's camera: the LiveKit engine carries it when it holds the call, else the service's connection does. */
export function createCamera(core: CallCore) {
  const { get, set } = core
  let uplink: CameraUplink | null = null
  let lkAspect = 0

  const lkNow = () => core.engine?.lk ?? null

  function dropUplink(): void {
    uplink?.dispose()
    uplink = null
  }

  const lost = () => set({ camOn: false, notice: t('call.camFailed') })

  /** By LiveKit. Gives what the store holds of the picture. */
  async function startLk(lk: PictureEngine): Promise<Partial<CallState>> {
    lk.onCameraLost = () => lkNow() === lk && lost()
    const { facing, aspect } = await lk.setCamera(true, get().camFacing)
    lkAspect = aspect
    return { camFacing: facing, camAspect: uprightAspect(aspect, isLandscape()) }
  }

  async function startUplink(): Promise<Partial<CallState>> {
    const { call, camFacing } = get()
    if (!call || !TavikVideo) throw new Error('camera-missing')
    const ours: CameraUplink = (uplink ??= new CameraUplink(TavikVideo, getSocket, call.scope, call.id, {
      facing: camFacing,
      onSize(width, height) {
        const camAspect = Math.round((width / height) * 1000) / 1000
        if (uplink === ours && get().camAspect !== camAspect) set({ camAspect })
      },
      onLost: () => uplink === ours && lost(),
    }))
    await ours.enable()
    return {}
  }

  /** While the app is away. */
  function setPaused(paused: boolean): void {
    const ours = uplink
    if (get().camOn)
      void lkNow()
        ?.pauseCamera(paused)
        .catch(() => {})
    ours?.setPaused(paused).catch(() => {
      if (uplink !== ours) return
      ours.disable()
      lost()
    })
  }

  /** true once the camera sends. */
  async function startCamera(): Promise<boolean> {
    const { seat } = core
    // Another call clears `camBusy` by itself.
    const isSameCall = () => core.seat === seat
    const fail = (notice: string): false => {
      if (isSameCall()) set({ camOn: false, camBusy: false, notice })
      return false
    }
    if (!get().call || get().camBusy) return false
    if (!lkNow() && !TavikVideo) return fail(t('call.camMissing'))
    set({ camBusy: true })
    if (!(await askCamera())) return fail(t('call.camDenied'))
    // A call may move while the app is away.
    await untilInFront()
    while (isSameCall()) {
      const lk = lkNow()
      const picture = await (lk ? startLk(lk) : startUplink()).catch(() => null)
      if (!isSameCall()) break
      if (lkNow() !== lk) {
        // The call has moved meanwhile.
        dropUplink()
        void lk?.setCamera(false, get().camFacing).catch(() => {})
        continue
      }
      if (!picture) return fail(t('call.camFailed'))
      set({ ...picture, camOn: true, camBusy: false })
      if (!foreground.isActive()) setPaused(true)
      return true
    }
    return false
  }

  function engineMoved(): void {
    if (!get().camOn || get().camBusy) return
    dropUplink()
    set({ camOn: false })
    void startCamera()
  }

  async function flipCamera(): Promise<void> {
    const { camOn, camBusy } = get()
    const { seat } = core
    const [lk, ours] = [lkNow(), uplink]
    const isOurs = () => lkNow() === lk && uplink === ours
    const flip = lk ? () => lk.flipCamera() : ours && (() => ours.flip())
    if (!flip || !camOn || camBusy) return
    set({ camBusy: true })
    try {
      const camFacing = await flip()
      if (isOurs()) set({ camFacing })
    } catch {
      if (isOurs() && get().camOn) set({ notice: t('call.camFlipFailed') })
    }
    if (core.seat !== seat) return
    set({ camBusy: false })
    // The call has moved while the camera was busy.
    if (!isOurs()) engineMoved()
  }

  async function toggleCamera(): Promise<void> {
    const { call, camOn, camBusy, camFacing } = get()
    if (!call || camBusy) return
    if (!camOn) {
      await startCamera()
      return
    }
    set({ camOn: false })
    uplink?.disable()
    await lkNow()
      ?.setCamera(false, camFacing)
      .catch(() => {})
  }

  return {
    startCamera,
    actions: { toggleCamera, flipCamera } satisfies Partial<CallActions>,

    engineMoved,
    setPaused,

    callChanged(): void {
      dropUplink()
      const { cameraFacing } = getPrefs()
      set({ camOn: false, camBusy: false, camFacing: cameraFacing, camAspect: DEFAULT_CAM_ASPECT })
    },

    windowChanged(): void {
      if (lkNow() && get().camOn) set({ camAspect: uprightAspect(lkAspect, isLandscape()) })
    },
  }
}
