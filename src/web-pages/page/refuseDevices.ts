import { guard, override } from './guard'

const REASON = 'Calls run in the Tavik app'

function refusal(): Error {
  try {
    return new DOMException(REASON, 'NotAllowedError')
  } catch {
    return Object.assign(new Error('NotAllowedError'), { name: 'NotAllowedError' })
  }
}

type OldWay = (wanted: unknown, done: unknown, failed?: (error: Error) => void) => void

/** Sound and pictures are the app's own: it alone runs calls. */
export function refuseDevices(): void {
  const refuse = () => Promise.reject(refusal())
  for (const name of ['getUserMedia', 'getDisplayMedia']) {
    guard(() => override(MediaDevices.prototype, name, refuse))
    guard(() => override(navigator.mediaDevices, name, refuse))
  }
  const refuseLater: OldWay = (_wanted, _done, failed) => {
    setTimeout(() => failed?.(refusal()), 0)
  }
  for (const name of ['getUserMedia', 'webkitGetUserMedia']) {
    guard(() => {
      if (name in navigator) override(navigator, name, refuseLater)
    })
  }
}

/** A page that serves itself from a worker would outlive its session. */
export function refuseWorkers(): void {
  const refuse = () => Promise.reject(new Error('no service worker in the app'))
  guard(() => override(ServiceWorkerContainer.prototype, 'register', refuse))
  guard(() => override(navigator.serviceWorker, 'register', refuse))
  guard(() => {
    const workers = navigator.serviceWorker.getRegistrations()
    workers.then((all) => all.forEach((worker) => void worker.unregister())).catch(() => {})
  })
}
