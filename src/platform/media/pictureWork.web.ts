interface Size {
  width: number
  height: number
}

const SLOW_MS = 5000

/** Rejects for what the browser cannot show. */
export function pictureSize(uri: string): Promise<Size> {
  return new Promise((resolve, reject) => {
    const picture = new Image()
    picture.onload = () => resolve({ width: picture.naturalWidth, height: picture.naturalHeight })
    picture.onerror = () => reject(new Error('Not a picture'))
    picture.src = uri
  })
}

/** Types of pictures that may be transparent. */
const CLEAR = /png|webp/

/** A WebP keeps what is transparent; a browser that cannot write one makes a PNG. */
const typeFor = (file: Blob): string => (CLEAR.test(file.type) ? 'image/webp' : 'image/jpeg')

async function drawn(
  source: ImageBitmap | HTMLVideoElement,
  size: Size,
  quality: number,
  type = 'image/jpeg',
): Promise<Blob> {
  const canvas = new OffscreenCanvas(size.width, size.height)
  const context = canvas.getContext('2d')
  if (!context) throw new Error('No canvas')
  context.drawImage(source, 0, 0, size.width, size.height)
  return canvas.convertToBlob({ type, quality })
}

function within({ width, height }: Size, side: number): Size {
  const scale = Math.min(1, side / Math.max(width, height))
  return { width: Math.max(1, Math.round(width * scale)), height: Math.max(1, Math.round(height * scale)) }
}

/** A copy whose larger side is `side` at most. */
export async function shrinkPicture(file: Blob, size: Size, side: number, quality: number): Promise<Blob> {
  const target = within(size, side)
  const bitmap = await createImageBitmap(file, {
    resizeWidth: target.width,
    resizeHeight: target.height,
    resizeQuality: 'high',
  })
  try {
    return await drawn(bitmap, target, quality, typeFor(file))
  } finally {
    bitmap.close()
  }
}

/** The middle of a picture in another shape. */
export async function cutPicture(file: Blob, ratio: number, side: number, quality: number): Promise<Blob> {
  const whole = await createImageBitmap(file)
  const width = Math.min(whole.width, Math.round(whole.height * ratio))
  const height = Math.min(whole.height, Math.round(whole.width / ratio))
  const middle = createImageBitmap(
    whole,
    Math.round((whole.width - width) / 2),
    Math.round((whole.height - height) / 2),
    width,
    height,
  ).finally(() => whole.close())
  const bitmap = await middle
  try {
    return await drawn(bitmap, within({ width, height }, side), quality, typeFor(file))
  } finally {
    bitmap.close()
  }
}

/** The beginning of a video, with its length in ms; null when the browser cannot play it. */
export function videoStill(uri: string, side: number): Promise<{ still: Blob; duration: number } | null> {
  return new Promise((resolve) => {
    const video = document.createElement('video')
    const end = (found: { still: Blob; duration: number } | null) => {
      clearTimeout(timer)
      video.removeAttribute('src')
      video.load()
      resolve(found)
    }
    const timer = setTimeout(() => end(null), SLOW_MS)
    video.muted = true
    video.preload = 'auto'
    video.onerror = () => end(null)
    video.onloadeddata = () => {
      const size = within({ width: video.videoWidth, height: video.videoHeight }, side)
      const duration = Number.isFinite(video.duration) ? video.duration * 1000 : 0
      drawn(video, size, 0.8).then(
        (still) => end({ still, duration }),
        () => end(null),
      )
    }
    video.src = uri
  })
}
