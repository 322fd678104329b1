import { AudioModule, RecordingPresets } from 'expo-audio'
import { File } from 'expo-file-system'
import { foreground } from '@/platform/device/foreground'
import { askMicrophone } from '@/platform/otherApps/askPermissions'
import type { VoiceRecorder } from '@/platform/types'

const OPTIONS = {
  ...RecordingPresets.HIGH_QUALITY,
  numberOfChannels: 1,
  bitRate: 64_000,
  isMeteringEnabled: true,
}

export function createVoiceRecorder(onCut: () => void): VoiceRecorder {
  // Whether it measures the sound is settled here, all else when it gets ready.
  const recorder = new AudioModule.AudioRecorder({ extension: OPTIONS.extension, isMeteringEnabled: true })

  // The package pauses a recorder with the app, and would go on unasked when the app comes back.
  const unlisten = foreground.listen((active) => {
    if (!active) onCut()
  })

  function removeFile(): void {
    try {
      if (recorder.uri) new File(recorder.uri).delete()
    } catch {
      // The system clears the folder when it needs the room.
    }
  }

  return {
    // The package's own question takes the app off the screen for a moment, also where the answer is known.
    allowed: askMicrophone,
    prepare: () => recorder.prepareToRecordAsync(OPTIONS),
    start: () => recorder.record(),
    length: () => recorder.getStatus().durationMillis,
    level: () => recorder.getStatus().metering ?? null,
    async stop() {
      await recorder.stop()
      if (!recorder.uri) throw new Error('The recorder left no file')
      return { uri: recorder.uri, mimeType: 'audio/mp4', ending: '.m4a' }
    },
    drop() {
      unlisten()
      recorder
        .stop()
        .catch(() => {})
        .finally(() => {
          removeFile()
          recorder.release()
        })
    },
  }
}
