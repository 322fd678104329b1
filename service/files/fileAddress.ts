const FILE_ADDRESS = /^\/uploads(?:\/[\w-][\w.-]*)+$/

/** An address of a file that this service holds; others could lead the app anywhere. */
export function isFileAddress(text: string): boolean {
  return text.length <= 300 && FILE_ADDRESS.test(text)
}
