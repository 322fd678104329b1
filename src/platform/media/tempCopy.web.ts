export { forgetFile as removeCopy } from './localFiles.web'

/** A page's files are its own. */
export const makeCopy = async (uri: string): Promise<string> => uri
