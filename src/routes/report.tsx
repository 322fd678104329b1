export { ReportScreen as default } from '@/settings/reports/ReportScreen'
