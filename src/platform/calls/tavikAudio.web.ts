import { takeLaunchAction } from '@/platform/notices/launchActions'
import {
  cancelConversationNotification,
  cancelIncomingCall,
  showIncomingCall,
  showMessageNotification,
} from '@/platform/notices/notices.web'
import { callSound } from '@/platform/sound/callSound.web'
import { playCue } from '@/platform/sound/cues.web'
import { logoSoundPrepare, logoSoundStart, logoSoundStop } from '@/platform/sound/logoSounds.web'
import { startRingtone, stopRingtone } from '@/platform/sound/ringtone.web'
import { addListener } from '@/platform/sound/soundEvents'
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
