import { SOUND } from './soundProfile'

/** Cuts the sound that comes in into frames of 20 ms. Without a microphone they are silent, but they still come. */
const WORKLET = `registerProcessor('frames', class extends AudioWorkletProcessor {
  frame = new Float32Array(${SOUND.frameSamples})
  filled = 0
  process([input], _outputs, _parameters) {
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
  node.port.onmessage = ({ data }: MessageEvent<Float32Array<ArrayBuffer>>) => onFrame(data)
  return node
}
