import { useEffect, useState } from 'react'
import { TavikGallery } from '@/platform/media/tavikGallery'

const MAX_THUMBS = 900

/** Kept for the whole run, by size and address; null where there is none to be had. */
const thumbs = new Map<string, string | null>()
const asked = new Map<string, Promise<string | null>>()

function askForThumb(key: string, uri: string, size: number): Promise<string | null> {
  const known = asked.get(key)
  if (known) return known
  const asking = (TavikGallery?.thumb(uri, size) ?? Promise.resolve(null))
    .catch(() => null)
    .then((thumb) => {
      asked.delete(key)
      thumbs.set(key, thumb)
      const [oldest] = thumbs.keys()
      if (thumbs.size > MAX_THUMBS && oldest !== undefined) thumbs.delete(oldest)
      return thumb
    })
  asked.set(key, asking)
  return asking
}

/** A small picture for a gallery item: undefined while it is made, null when it cannot be. */
export function useThumb(uri: string, size: number): string | null | undefined {
  const key = `${size}|${uri}`
  const [made, setMade] = useState<{ key: string; thumb: string | null } | null>(null)
  useEffect(() => {
    if (thumbs.has(key)) return
    let isHere = true
    void askForThumb(key, uri, size).then((thumb) => isHere && setMade({ key, thumb }))
    return () => {
      isHere = false
    }
  }, [key, uri, size])
  return made?.key === key ? made.thumb : thumbs.get(key)
}
