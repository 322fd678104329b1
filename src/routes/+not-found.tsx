export { HomeRedirect as default } from '@/core/start/HomeRedirect'
