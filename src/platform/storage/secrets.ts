import * as SecureStore from 'expo-secure-store'
import type { Secrets } from '@/platform/types'

export const secrets: Secrets = {
  get: (key) => SecureStore.getItemAsync(key),
  set: (key, value) => SecureStore.setItemAsync(key, value),
  remove: (key) => SecureStore.deleteItemAsync(key),
  listen: () => () => {},
}
