export { HomeRedirect as default } from '@/start/HomeRedirect'
