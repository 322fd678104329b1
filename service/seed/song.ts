/** MPEG-1 Layer III, 128 kbit/s, 44.1 kHz, mono; all zeros behind it are silence. */
const FRAME_HEADER = [0xff, 0xfb, 0x90, 0xc0]
const FRAME_BYTES = 417
const FRAME_SEC = 1152 / 44_100

function textFrame(id: string, text: string): Buffer {
  const data = Buffer.concat([Buffer.from([3]), Buffer.from(text)])
  const header = Buffer.alloc(10)
  header.write(id)
  header.writeUInt32BE(syncSafe(data.length), 4)
  return Buffer.concat([header, data])
}

/** Seven bits in each byte. */
const syncSafe = (size: number) =>
  ((size & 0xfe00000) << 3) | ((size & 0x1fc000) << 2) | ((size & 0x3f80) << 1) | (size & 0x7f)

/** A silent MP3 file that names its title and artist. */
export function song(seconds: number, { title, artist }: { title: string; artist: string }): Buffer {
  const frames = Buffer.concat([textFrame('TIT2', title), textFrame('TPE1', artist)])
  const header = Buffer.from([0x49, 0x44, 0x33, 4, 0, 0, 0, 0, 0, 0])
  header.writeUInt32BE(syncSafe(frames.length), 6)
  const sound = Buffer.alloc(FRAME_BYTES * Math.round(seconds / FRAME_SEC))
  for (let at = 0; at < sound.length; at += FRAME_BYTES) sound.set(FRAME_HEADER, at)
  return Buffer.concat([header, frames, sound])
}
