import { useState } from 'react'

/** What is going up just now. */
export interface UploadState {
  name: string
  fraction: number
}

const NONE: ReadonlyMap<symbol, UploadState> = new Map()

/** Follows the uploads of a screen; of several it shows the one that began last. */
export function useUploads() {
  const [uploads, setUploads] = useState(NONE)

  const [begin] = useState(() => (name: string) => {
    const key = Symbol(name)
    setUploads((old) => new Map(old).set(key, { name, fraction: 0 }))
    return {
      progress: (fraction: number) =>
        setUploads((old) => (old.has(key) ? new Map(old).set(key, { name, fraction }) : old)),
      end: () => setUploads((old) => new Map([...old].filter(([other]) => other !== key))),
    }
  })

  return { upload: [...uploads.values()].at(-1) ?? null, begin }
}
