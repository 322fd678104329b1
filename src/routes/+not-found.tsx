export { HomeRedirect as default } from '@/core/HomeRedirect'
