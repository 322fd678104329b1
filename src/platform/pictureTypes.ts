export interface PictureProps {
  uri: string
  fit?: 'cover' | 'contain'
  radius?: number
  onLoad?: () => void
  onError?: () => void
}
