import '@/start/startApp'

export { RootLayout as default } from '@/start/RootLayout'

/** A screen opened by its address alone still has the home screen behind it. */
export const unstable_settings = { anchor: 'index' }
