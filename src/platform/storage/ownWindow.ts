import type { OwnWindow } from '@/platform/types'
import { files } from './files'

/** A phone has one window. The system may end it while another app is in front. */
export const ownWindow: OwnWindow = {
  read: files.read,
  write: (name, text) => void files.write(name, text),
}
