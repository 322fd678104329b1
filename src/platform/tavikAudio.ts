import { requireOptionalNativeModule } from 'expo'
import { cancelIncomingCall, showIncomingCall } from './audio/callNotices'
import { callSound } from './audio/callSound'
import { playCue } from './audio/cues'
import { takeLaunchAction } from './audio/launchActions'
import { logoSoundPrepare, logoSoundStart, logoSoundStop } from './audio/logoSounds'
import { cancelConversationNotification, showMessageNotification } from './audio/messageNotices'
import { noticeMemory, remember } from './audio/noticeMemory'
import { phoneSettings } from './audio/phoneSettings'
import { pushConfigure, pushDeleteToken, pushGetToken } from './audio/pushService'
import { setRealtimeConnected } from './audio/pushTask'
import { startRingtone, stopRingtone } from './audio/ringtone'
import { addListener } from './audio/soundEvents'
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
