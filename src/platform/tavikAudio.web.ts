import { callSound } from './audio/callSound.web'
import { playCue } from './audio/cues.web'
import { takeLaunchAction } from './audio/launchActions'
import { logoSoundPrepare, logoSoundStart, logoSoundStop } from './audio/logoSounds.web'
import {
  cancelConversationNotification,
  cancelIncomingCall,
  showIncomingCall,
  showMessageNotification,
} from './audio/notices.web'
import { startRingtone, stopRingtone } from './audio/ringtone.web'
import { addListener } from './audio/soundEvents'
import type { TavikAudioModule } from './tavikAudioTypes'

export const TavikAudio: TavikAudioModule | null = {
  addListener,
  ...callSound,
  showIncomingCall,
  cancelIncomingCall,
  showMessageNotification,
  cancelConversationNotification,
  takeLaunchAction,
  startRinging: startRingtone,
  stopRinging: stopRingtone,
  playCue,
  logoSoundPrepare,
  logoSoundStart,
  logoSoundStop,
}
