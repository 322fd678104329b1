export { LoginScreen as default } from '@/auth/sign-in/LoginScreen'
