export interface StreamViewProps {
  /** Of `streamUrl`. */
  url: string
  fit: 'cover' | 'contain'
  mirror?: boolean
  /** Among pictures that lie over each other. */
  zOrder?: number
  /** Hears the picture's size whenever it changes. */
  onSize?: (width: number, height: number) => void
}
