const { getDefaultConfig } = require('expo/metro-config')

const config = getDefaultConfig(__dirname)
// The service's address is written into the transformed files, which outlive a build in the cache.
config.cacheVersion = `${config.cacheVersion ?? ''} ${process.env.TAVIK_SERVER_URL ?? ''}`

module.exports = config
