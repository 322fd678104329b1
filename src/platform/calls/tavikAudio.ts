import { requireOptionalNativeModule } from 'expo'
import { cancelIncomingCall, showIncomingCall } from '@/platform/notices/callNotices'
import { takeLaunchAction } from '@/platform/notices/launchActions'
import { cancelConversationNotification, showMessageNotification } from '@/platform/notices/messageNotices'
import { noticeMemory, remember } from '@/platform/notices/noticeMemory'
import { pushConfigure, pushDeleteToken, pushGetToken } from '@/platform/notices/pushService'
import { setRealtimeConnected } from '@/platform/notices/pushTask'
import { callSound } from '@/platform/sound/callSound'
import { playCue } from '@/platform/sound/cues'
import { logoSoundPrepare, logoSoundStart, logoSoundStop } from '@/platform/sound/logoSounds'
import { phoneSettings } from '@/platform/sound/phoneSettings'
import { startRingtone, stopRingtone } from '@/platform/sound/ringtone'
import { addListener } from '@/platform/sound/soundEvents'
import type { TavikAudioModule } from './tavikAudioTypes'

/** Kept packages do what a native module of the app's own would do. */
const fromPackages: TavikAudioModule = {
  addListener,
  ...callSound,
  ...phoneSettings,
  showIncomingCall: (notice) => void showIncomingCall(notice).catch(() => {}),
  cancelIncomingCall: () => void cancelIncomingCall().catch(() => {}),
  startRinging: startRingtone,
  stopRinging: stopRingtone,
  playCue,
  logoSoundPrepare,
  logoSoundStart,
  logoSoundStop,

  pushConfigure,
  pushGetToken,
  pushDeleteToken,
  pushSetRegistered: (userId) =>
    remember({ registered: [...new Set([...noticeMemory().registered, userId])] }),
  pushSetAccounts(accounts) {
    const held = new Set((JSON.parse(accounts) as { id: number }[]).map(({ id }) => id))
    remember({ registered: noticeMemory().registered.filter((id) => held.has(id)) })
  },
  pushSetSession: (_baseUrl, userId) => remember({ userId }),
  setNotifyPrefs: (callSounds, ringVibrate, messageSound, messageVibrate) =>
    remember({ callSounds, ringVibrate, messageSound, messageVibrate }),
  setRealtimeConnected,
  showMessageNotification: (notice) => void showMessageNotification(notice).catch(() => {}),
  cancelConversationNotification: (id) => void cancelConversationNotification(id).catch(() => {}),
  takeLaunchAction,
}

export const TavikAudio: TavikAudioModule | null =
  requireOptionalNativeModule<TavikAudioModule>('TavikAudio') ?? fromPackages
