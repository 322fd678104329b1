/** The mean level of a piece of sound; 1 at full scale. */
export function loudness(samples: Float32Array): number {
  let sum = 0
  for (const sample of samples) sum += sample * sample
  return samples.length ? Math.sqrt(sum / samples.length) : 0
}

/** `rms`: a linear level, 1 at full scale. */
export const rmsToDb = (rms: unknown): number =>
  20 * Math.log10((typeof rms === 'number' && Number.isFinite(rms) ? rms : 0) + 1e-9)
