/** A phone's app comes from no host. */
export const hostDate = async (): Promise<string | null> => null
