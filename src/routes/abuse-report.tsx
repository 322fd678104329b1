export { AbuseReportScreen as default } from '@/reports/AbuseReportScreen'
