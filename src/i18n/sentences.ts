/** U+200C may be lost on the way from or to the service, so its sentences are compared without it. */
export const withoutJoiners = (text: string): string => text.replaceAll('\u200c', '')

const escaped = (character: string) => character.replace(/[.*+?^${}()|[\]\\]/, '\\$&')

/** The source of a pattern for a fixed text, with or without its U+200C. */
export const fixedPattern = (text: string): string => [...withoutJoiners(text)].map(escaped).join('\u200c*')

/**
 * Recognises what the service wrote from a template, each placeholder a group of its name. `holes` tells what
 * a placeholder stands for, where that is not just anything.
 */
export function sentencePattern(template: string, holes: Readonly<Record<string, string>> = {}): RegExp {
  const source = template.replace(/\{(\w+)\}|[^{]+/g, (piece, name?: string) =>
    name ? `(?<${name}>${holes[name] ?? '.+?'})` : fixedPattern(piece),
  )
  return new RegExp(`^${source}$`, 's')
}
