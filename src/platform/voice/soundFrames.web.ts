import { SOUND } from './soundProfile'

/** Cuts the sound that comes in into frames of 20 ms. Without a microphone they are silent, but they still come. */
const WORKLET = `registerProcessor('frames', class extends AudioWorkletProcessor {
  frame = new Float32Array(${SOUND.frameSamples})
  filled = 0
  isOn = true
  constructor() {
    super()
    this.port.onmessage = () => { this.isOn = false }
  }
  process([input], _outputs, _parameters) {
    if (!this.isOn) {
      this.port.postMessage(null)
      return false
    }
    const samples = input[0] ?? new Float32Array(128)
    for (const sample of samples) {
      this.frame[this.filled++] = sample
      if (this.filled < ${SOUND.frameSamples}) continue
      this.port.postMessage(this.frame, [this.frame.buffer])
      this.frame = new Float32Array(${SOUND.frameSamples})
      this.filled = 0
    }
    return true
  }
})`
// A page that was opened from a file may not load a script from a blob.
const WORKLET_URL = `data:text/javascript,${encodeURIComponent(WORKLET)}`

const END_MS = 100

export async function openFrames(
  context: AudioContext,
  onFrame: (samples: Float32Array<ArrayBuffer>) => void,
): Promise<AudioWorkletNode> {
  await context.audioWorklet.addModule(WORKLET_URL)
  const node = new AudioWorkletNode(context, 'frames', {
    numberOfOutputs: 0,
    channelCount: 1,
    channelCountMode: 'explicit',
  })
  node.port.onmessage = ({ data }: MessageEvent<Float32Array<ArrayBuffer> | null>) => data && onFrame(data)
  return node
}

/** Chromium keeps a node, and with it the whole call, until the page goes, unless nothing feeds it and its processor has ended. */
export function endFrames({ port }: AudioWorkletNode): Promise<void> {
  return new Promise((resolve) => {
    // A context that does not run answers nothing.
    const timer = setTimeout(resolve, END_MS)
    port.onmessage = ({ data }: MessageEvent<unknown>) => {
      if (data !== null) return
      clearTimeout(timer)
      resolve()
    }
    port.postMessage(null)
  })
}
