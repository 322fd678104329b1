const MARK = 0xff
const START_OF_IMAGE = 0xd8
const END_OF_IMAGE = 0xd9
const START_OF_SCAN = 0xda
/** Among the marks that begin a frame, these do not. */
const NO_FRAME = new Set([0xc4, 0xc8, 0xcc])

const standsAlone = (mark: number) => mark === 0x01 || (mark >= 0xd0 && mark <= START_OF_IMAGE)
const beginsFrame = (mark: number) => mark >= 0xc0 && mark <= 0xcf && !NO_FRAME.has(mark)

/** Reads a JPEG's size from its head; null when it tells none. */
export function jpegSize(bytes: Uint8Array): { w: number; h: number } | null {
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength)
  if (bytes.length < 4 || bytes[0] !== MARK || bytes[1] !== START_OF_IMAGE) return null
  let at = 2
  while (at + 1 < bytes.length) {
    if (bytes[at] !== MARK) return null
    const mark = view.getUint8(at + 1)
    if (mark === MARK) at += 1
    else if (standsAlone(mark)) at += 2
    else {
      if (mark === END_OF_IMAGE || mark === START_OF_SCAN || at + 3 >= bytes.length) return null
      const length = view.getUint16(at + 2)
      if (length < 2) return null
      if (beginsFrame(mark)) {
        if (at + 8 >= bytes.length) return null
        const [h, w] = [view.getUint16(at + 5), view.getUint16(at + 7)]
        return w > 0 && h > 0 ? { w, h } : null
      }
      at += 2 + length
    }
  }
  return null
}
