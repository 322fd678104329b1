/** Gives the microphone or the camera back. */
export const closeStream = (stream: MediaStream | null) =>
  stream?.getTracks().forEach((track) => track.stop())
