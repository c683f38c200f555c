export { HistoryScreen as default } from '@/screens/pos/history/HistoryScreen';
