// Each has to stand here in full: the bundler reads the paths.
export const LOGO_SOUND_FILES: Record<string, () => number> = {
  boing: () => require('../../../assets/sounds/boing.mp3'),
  kalimba: () => require('../../../assets/sounds/kalimba.mp3'),
  bloop: () => require('../../../assets/sounds/bloop.mp3'),
}
