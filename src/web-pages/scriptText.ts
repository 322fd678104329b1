const ESCAPES: Record<string, string> = { '<': '\\u003c', '\u2028': '\\u2028', '\u2029': '\\u2029' }

/** A value as it can stand in a script: nothing in it ends the script or breaks a line of it. */
export const scriptValue = (value: unknown): string =>
  JSON.stringify(value).replace(/[<\u2028\u2029]/g, (char) => ESCAPES[char]!)

/** Calls a member of the program that the app put into the page. Phones want a last value of true. */
export const callPage = (member: string, value?: unknown): string =>
  `(() => { try { const app = window.__tavikApp; if (app && typeof app.${member} === 'function') app.${member}(${value === undefined ? '' : scriptValue(value)}) } catch {} })(); true`

export const goTo = (url: string): string => `location.assign(${scriptValue(url)}); true`
