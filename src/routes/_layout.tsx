import '@/core/start/startApp'

export { RootLayout as default } from '@/core/start/RootLayout'

/** A screen opened by its address alone still has the home screen behind it. */
export const unstable_settings = { anchor: 'index' }
