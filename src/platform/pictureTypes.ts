export interface PictureProps {
  uri: string
  fit?: 'cover' | 'contain'
  radius?: number
  /** Hears the picture's own size in px. */
  onLoad?: (size: { width: number; height: number }) => void
  onError?: () => void
}
