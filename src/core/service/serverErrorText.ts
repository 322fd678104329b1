import { ACCOUNT_ERRORS, codeKey, type CodeTexts } from '@/i18n/codeTexts'
import { asciiDigits } from '@/i18n/digits'
import { getLang } from '@/i18n/langState'
import { withoutJoiners } from '@/i18n/sentences'
import { faText, t, type TextKey, type TextVars } from '@/i18n/text'

interface KnownText {
  key: TextKey
  vars?: TextVars
}

/** Keys whose Persian text the service sends word for word as the reason of a refusal. */
const SERVER_WORDED: readonly TextKey[] = [
  'auth.err.badLogin',
  'login.required',
  'session.banned',
  'auth.err.wrong_password',
  'auth.err.samePassword',
  'auth.err.passwordLength',
  'auth.err.passwordRefused',
  'auth.err.nameLong',
  'auth.err.nameInvalid',
  'auth.err.bioLong',
  'auth.err.server',
  'auth.err.busy',
  'auth.err.tooMany',
  'auth.err.badRequest',
  'auth.err.accountChanged',
  'auth.err.uploadsBusy',
  'auth.err.uploadQuota',
  'auth.err.diskFull',
  'auth.err.badImage',
  'auth.err.noImage',
  'removal.err.passwordTries',
  'removal.err.tooMany',
  'error.noAccess',
  'error.notFound',
  'error.userNotFound',
  'error.userInvalid',
  'error.userIdInvalid',
  'error.idInvalid',
  'error.nothingToChange',
  'error.noChanges',
  'error.nameInvalid',
  'error.nameNeeded',
  'error.fileTooBig',
  'error.fileType',
  'error.noFile',
  'error.uploadFailed',
  'error.imageOnly',
  'chats.errNotFound',
  'chats.errCannotMessage',
  'friends.errUsernameNeeded',
  'friends.errSelf',
  'friends.errUnblockFirst',
  'friends.errAlready',
  'friends.errSendFailed',
  'friends.errRequestNotFound',
  'friends.errNotRecipient',
  'friends.errNotPending',
  'friends.requestAlreadySent',
  'friends.requestMutual',
  'group.errNotFound',
  'group.errAlreadyMember',
  'group.errNotMember',
  'group.errCannotAdd',
  'group.errRemoveSelf',
  'group.errOwnerRemoves',
  'group.errOwnerBans',
  'group.errOwnerLink',
  'group.errOwnerDeletes',
  'group.errNameNeeded',
  'group.errNameLong',
  'group.errMembersInvalid',
  'group.errNotBanned',
  'group.errYouBanned',
  'group.errInviteInvalid',
  'group.errBanned',
  'group.errNotFriend',
  'group.errPrivacy',
  'srv.errNotFound',
  'srv.errNotMember',
  'srv.errMemberNotFound',
  'srv.errChannelNotFound',
  'srv.errMaxServers',
  'srv.errRoleRank',
  'srv.errOwnerNoBan',
  'srv.errOwnerNoKick',
  'srv.errInviteCode',
  'srv.errJoinFailed',
  'srv.errCreateFailed',
  'srv.errInviteFailed',
  'srv.errInvitesFull',
  'srv.errOwnerOnly',
  'srv.errBanned',
  'srv.errNotPublic',
  'srv.errInviteUsedUp',
  'srv.errInviteExpired',
  'srv.errInviteInvalid',
]

const GROUP_FULL = /^گروه پر است؛ حداکثر ([0-9۰-۹]+) عضو$/
const BARE_STATUS = /^HTTP \d{3}$/
const PERSIAN_SCRIPT = /[\u0600-\u06ff]/

let keyOfSentence: Map<string, TextKey> | undefined

function sentences(): Map<string, TextKey> {
  keyOfSentence ??= new Map(SERVER_WORDED.map((key) => [withoutJoiners(faText(key)), key]))
  return keyOfSentence
}

export function serverTextKey(text: string): KnownText | null {
  const sentence = withoutJoiners(text.trim())
  const key = sentences().get(sentence)
  if (key) return { key }
  const limit = GROUP_FULL.exec(sentence)?.[1]
  return limit ? { key: 'group.errFull', vars: { n: Number(asciiDigits(limit)) } } : null
}

/** A sentence of the service as the user may read it: Persian words never show in the English interface. */
export function serverWordsText(text: string | null | undefined, fallback: string): string {
  if (!text || BARE_STATUS.test(text)) return fallback
  if (getLang() === 'fa') return text
  const known = serverTextKey(text)
  if (known) return t(known.key, known.vars)
  return PERSIAN_SCRIPT.test(text) ? fallback : text
}

const numberIn = (failure: Error, field: 'status' | 'retryAfterS'): number | null => {
  const value: unknown = Reflect.get(failure, field)
  return typeof value === 'number' ? value : null
}

/** The text for a failed request; `codes` are the caller's own texts for codes of the service. */
export function apiErrorText(failure: unknown, fallback: string, codes: CodeTexts = {}): string {
  if (!(failure instanceof Error) || !numberIn(failure, 'status')) return fallback
  if (getLang() === 'en' && !BARE_STATUS.test(failure.message)) {
    const code: unknown = Reflect.get(failure, 'code')
    const key = codeKey(codes, code) ?? codeKey(ACCOUNT_ERRORS, code)
    if (key) return t(key, { s: Math.round(numberIn(failure, 'retryAfterS') ?? 0) })
  }
  return serverWordsText(failure.message, fallback)
}

export function formErrorText(failure: unknown): string {
  const offline = failure instanceof Error && numberIn(failure, 'status') === 0
  return apiErrorText(failure, t(offline ? 'error.network' : 'common.error'))
}
