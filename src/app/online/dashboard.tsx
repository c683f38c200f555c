export { OnlineDashboardScreen as default } from '@/screens/reports/dashboard/OnlineDashboardScreen';
