import { isUploaded } from '@/core/isUploaded'
import { LIMITS, type User } from '@/core/protocol'

export const DISPLAY_NAME_MAX = LIMITS.displayName
export const BIO_MAX = LIMITS.bio

export type ProfileTexts = Partial<Pick<User, 'displayName' | 'bio'>>

/** What was typed, or null where nothing was. */
export interface ProfileEdits {
  name: string | null
  about: string | null
}

const differs = (edit: string | null, saved: string | null | undefined) =>
  edit !== null && edit.trim() !== (saved ?? '').trim()

export const profileEdited = ({ name, about }: ProfileEdits, saved: ProfileTexts): boolean =>
  differs(name, saved.displayName) || differs(about, saved.bio)

/** `saving`: the texts on their way, if any: what only repeats them is not lost. */
export const profileDirty = (
  edits: ProfileEdits,
  saved: ProfileTexts,
  saving: ProfileTexts | null,
): boolean => profileEdited(edits, saving ?? saved)

/** Edits that the service has taken are none any more; what was typed since stays. */
export function afterSave({ name, about }: ProfileEdits, sent: ProfileTexts): ProfileEdits {
  return {
    name: differs(name, sent.displayName) ? name : null,
    about: differs(about, sent.bio) ? about : null,
  }
}

/** Width to height. */
export const BANNER_ASPECT = [5, 2] as const

export const bannerPath = (banner: unknown): string | null => (isUploaded(banner) ? banner : null)

export const bannerActions = (banner: unknown): ('change' | 'remove')[] =>
  bannerPath(banner) ? ['change', 'remove'] : ['change']
