export { forgetFile as removeCopy } from './localFiles.web'
