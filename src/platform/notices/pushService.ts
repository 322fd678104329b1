import { getApp, getApps, getUtils, initializeApp } from '@react-native-firebase/app'
import type { PushService } from './noticeTypes'
import { givePush } from './pushTask'

interface PushConfig {
  projectId?: string
  appId?: string
  apiKey?: string
  senderId?: string
}

let tellNewToken = () => {}
let listening = false

/** Fails without the default app, so it is loaded behind it. */
async function messaging() {
  const service = await import('@react-native-firebase/messaging')
  const instance = service.getMessaging(getApp())
  if (!listening) {
    service.onTokenRefresh(instance, () => tellNewToken())
    // Once loaded, the package takes all pushes to itself, behind other apps as well as in front.
    service.setBackgroundMessageHandler(instance, givePush)
    service.onMessage(instance, (push) => void givePush(push))
  }
  listening = true
  return { ...service, instance }
}

export const pushService: PushService | null = {
  async configure(config) {
    const { projectId = '', appId = '', apiKey = '', senderId = '' } = config as PushConfig
    if (!getApps().length) {
      const names = { projectId, appId, apiKey, messagingSenderId: senderId }
      await initializeApp({ ...names, databaseURL: '', storageBucket: '' })
    }
    const { isAvailable } = await getUtils().getPlayServicesStatus()
    return { playServices: isAvailable, available: isAvailable }
  },
  async getToken() {
    const { getToken, instance } = await messaging()
    return getToken(instance)
  },
  async deleteToken() {
    const { deleteToken, instance } = await messaging()
    await deleteToken(instance)
  },
  onNewToken(listener) {
    tellNewToken = listener
  },
}
