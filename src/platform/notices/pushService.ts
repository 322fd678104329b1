import { getApp, getApps, getUtils, initializeApp } from '@react-native-firebase/app'
import { tellSound } from '@/platform/sound/soundEvents'

interface PushConfig {
  projectId?: string
  appId?: string
  apiKey?: string
  senderId?: string
}

let watching = false

/** Fails without the default app, so it is loaded behind it. */
async function messaging() {
  const service = await import('@react-native-firebase/messaging')
  return { ...service, instance: service.getMessaging(getApp()) }
}

export async function pushConfigure(config: object): Promise<{ playServices: boolean; available: boolean }> {
  const { projectId = '', appId = '', apiKey = '', senderId = '' } = config as PushConfig
  if (!getApps().length) {
    const names = { projectId, appId, apiKey, messagingSenderId: senderId }
    await initializeApp({ ...names, databaseURL: '', storageBucket: '' })
  }
  const { isAvailable } = await getUtils().getPlayServicesStatus()
  return { playServices: isAvailable, available: isAvailable }
}

export async function pushGetToken(): Promise<string> {
  const { getToken, instance, onTokenRefresh } = await messaging()
  if (!watching) onTokenRefresh(instance, () => tellSound('onPushToken', {}))
  watching = true
  return getToken(instance)
}

export async function pushDeleteToken(): Promise<void> {
  const { deleteToken, instance } = await messaging()
  await deleteToken(instance)
}
