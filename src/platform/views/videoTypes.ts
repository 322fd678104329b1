export interface VideoPlayerProps {
  uri: string
  /** Sounds beside what else the phone plays. Read once. */
  mixes: boolean
}
