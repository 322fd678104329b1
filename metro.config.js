const { readFileSync } = require('node:fs')
const { getDefaultConfig } = require('expo/metro-config')

const config = getDefaultConfig(__dirname)
// The app's config is written into the transformed files, which outlive a build in the cache.
const appConfig = readFileSync(`${__dirname}/app.config.ts`, 'utf8')
config.cacheVersion = `${config.cacheVersion ?? ''} ${process.env.TAVIK_SERVER_URL ?? ''} ${appConfig}`

module.exports = config
