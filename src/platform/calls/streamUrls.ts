/** The name by which a `StreamView` finds a stream. */
export const streamUrl = (stream: { toURL(): string }): string => stream.toURL()
