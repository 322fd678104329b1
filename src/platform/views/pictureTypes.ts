export interface PictureProps {
  uri: string
  fit?: 'cover' | 'contain'
  radius?: number
  /** One of many that follow each other, none worth keeping. */
  passing?: boolean
  /** Hears the picture's own size in px. */
  onLoad?: (size: { width: number; height: number }) => void
  onError?: () => void
}
