export { ReportScreen as default } from '@/settings/feedback/ReportScreen'
