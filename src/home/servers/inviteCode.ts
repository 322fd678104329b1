/** The code of an invitation, typed or within a link; null when there is none. */
export function parseInviteCode(text: string | null | undefined): string | null {
  const typed = (text ?? '').trim()
  const inLink = /invite\/([a-z0-9]{6,16})/i.exec(typed)?.[1]
  // Whoever was sent an invitation may paste all of it.
  const inInvitation = /:\W*([a-z0-9]{6,16})\W*$/i.exec(typed)?.[1]
  const code = (inLink ?? inInvitation ?? typed.replace(/[^a-z0-9]/gi, '')).toUpperCase()
  return code.length >= 6 && code.length <= 16 ? code : null
}
