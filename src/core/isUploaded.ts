import type { Path } from './protocol'

/** The service holds the file itself. A picture of any other place would tell strangers who looks at it. */
export const isUploaded = (path: unknown): path is Path =>
  typeof path === 'string' && path.startsWith('/uploads/')
