import type { ComponentType } from 'react'
import type * as UiKit from '@/dev/UiKitScreen'
import { HomeRedirect } from '@/start/HomeRedirect'

const wanted = __DEV__ || process.env.EXPO_PUBLIC_DEV_SCREENS === '1'

// Required behind the condition, so that a release build leaves the screen out.
const Screen: ComponentType = wanted
  ? (require('@/dev/UiKitScreen') as typeof UiKit).UiKitScreen
  : HomeRedirect

export default Screen
