export { OnlineReportsScreen as default } from '@/screens/reports/OnlineReportsScreen';
