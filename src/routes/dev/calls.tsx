import type { ComponentType } from 'react'
import type * as CallDesk from '@/dev/CallDeskScreen'
import { HomeRedirect } from '@/start/HomeRedirect'

const wanted = __DEV__ || process.env.EXPO_PUBLIC_DEV_SCREENS === '1'

// Required behind the condition, so that a release build leaves the screen out.
const Screen: ComponentType = wanted
  ? (require('@/dev/CallDeskScreen') as typeof CallDesk).CallDeskScreen
  : HomeRedirect

export default Screen
