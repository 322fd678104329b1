const { readFileSync } = require('node:fs')
const { getDefaultConfig } = require('expo/metro-config')

const config = getDefaultConfig(__dirname)
// Transformed files outlive a build in a cache that all checkouts of a machine share,
// though all of this is written into them.
const { TAVIK_SERVER_URL, EXPO_PUBLIC_DEV_SCREENS } = process.env
const appConfig = readFileSync(`${__dirname}/app.config.ts`, 'utf8')
config.cacheVersion = [
  config.cacheVersion,
  TAVIK_SERVER_URL,
  EXPO_PUBLIC_DEV_SCREENS,
  __dirname,
  appConfig,
].join(' ')

module.exports = config
