export { AbuseReportScreen as default } from '@/auth/reports/AbuseReportScreen'
