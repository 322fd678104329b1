const { readFileSync } = require('node:fs')
const { getDefaultConfig } = require('expo/metro-config')

const config = getDefaultConfig(__dirname)
// Transformed files outlive a build in a cache that all checkouts of a machine share,
// though the app's config and the checkout's own path are written into them.
const appConfig = readFileSync(`${__dirname}/app.config.ts`, 'utf8')
config.cacheVersion = [config.cacheVersion, process.env.TAVIK_SERVER_URL, __dirname, appConfig].join(' ')

module.exports = config
