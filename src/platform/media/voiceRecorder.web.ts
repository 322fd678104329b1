import { closeStream } from '@/platform/calls/closeStream.web'
import type { VoiceRecorder } from '@/platform/types'
import { addressOf, forgetFile } from './localFiles.web'

/** The first that the browser can write; phones play each of them. */
const FORMATS = [
  { format: 'audio/mp4;codecs=opus', ending: '.m4a' },
  { format: 'audio/mp4', ending: '.m4a' },
  { format: 'audio/webm;codecs=opus', ending: '.webm' },
  { format: 'audio/ogg;codecs=opus', ending: '.ogg' },
]
const BITS_PER_SECOND = 64_000
const SILENCE_DB = -160

export function createVoiceRecorder(): VoiceRecorder {
  let stream: MediaStream | null = null
  let recorder: MediaRecorder | null = null
  let meter: { context: AudioContext; analyser: AnalyserNode; samples: Float32Array<ArrayBuffer> } | null =
    null
  let uri: string | null = null
  let startedAt = NaN
  let isDropped = false
  const { format, ending } = FORMATS.find((one) => MediaRecorder.isTypeSupported(one.format)) ?? FORMATS[2]!

  function release(): void {
    closeStream(stream)
    void meter?.context.close()
    stream = null
    meter = null
  }

  return {
    async allowed() {
      try {
        stream = await navigator.mediaDevices.getUserMedia({ audio: { channelCount: 1 } })
      } catch (error) {
        if (error instanceof DOMException && error.name === 'NotAllowedError') return false
        throw error
      }
      // Given up while the browser asked.
      if (isDropped) release()
      return true
    },
    async prepare() {
      if (!stream) throw new Error('There is no microphone')
      recorder = new MediaRecorder(stream, { mimeType: format, audioBitsPerSecond: BITS_PER_SECOND })
      const context = new AudioContext()
      const analyser = context.createAnalyser()
      context.createMediaStreamSource(stream).connect(analyser)
      meter = { context, analyser, samples: new Float32Array(analyser.fftSize) }
    },
    start() {
      recorder?.start()
      startedAt = performance.now()
    },
    length: () => performance.now() - startedAt || 0,
    level() {
      if (!meter) return null
      meter.analyser.getFloatTimeDomainData(meter.samples)
      const power = meter.samples.reduce((sum, sample) => sum + sample * sample, 0) / meter.samples.length
      return power > 0 ? Math.max(SILENCE_DB, 10 * Math.log10(power)) : SILENCE_DB
    },
    async stop() {
      const running = recorder
      if (!running) throw new Error('Nothing was recorded')
      const data = new Promise<Blob>((resolve, reject) => {
        running.ondataavailable = ({ data }) => resolve(data)
        running.onerror = () => reject(new Error('The recording broke off'))
      })
      running.stop()
      const file = await data
      release()
      uri = addressOf(file)
      return { uri, mimeType: format.split(';')[0]!, ending }
    },
    drop() {
      isDropped = true
      if (recorder?.state === 'recording') recorder.stop()
      release()
      if (uri) forgetFile(uri)
    },
  }
}
