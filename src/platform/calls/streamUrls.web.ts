// Streams have no addresses in a browser.
const streams = new Map<string, WeakRef<MediaStream>>()

/** The name by which a `StreamView` finds a stream. */
export function streamUrl(stream: MediaStream): string {
  streams.set(stream.id, new WeakRef(stream))
  return stream.id
}

export const streamAt = (url: string): MediaStream | null => streams.get(url)?.deref() ?? null
