module.exports = (api) => {
  const isWeb = api.caller((caller) => caller?.platform === 'web')
  if (!isWeb) return { presets: ['babel-preset-expo'] }
  // A browser runs worklets where they stand: it needs no second copy of their text.
  return {
    presets: [['babel-preset-expo', { worklets: false, reanimated: false }]],
    plugins: [['react-native-worklets/plugin', { omitNativeOnlyData: true }]],
  }
}
