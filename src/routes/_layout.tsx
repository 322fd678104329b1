import '@/core/startApp'

export { RootLayout as default } from '@/core/RootLayout'
