/** In place of `matchAll`, where the phone's engine forgets the names of groups. `pattern` is a global one. */
export function allMatches(text: string, pattern: RegExp): RegExpExecArray[] {
  const matches: RegExpExecArray[] = []
  pattern.lastIndex = 0
  for (let match = pattern.exec(text); match; match = pattern.exec(text)) {
    matches.push(match)
    // An empty match would be found for ever.
    if (!match[0]) pattern.lastIndex += 1
  }
  return matches
}
