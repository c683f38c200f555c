export { OnlineMovementsScreen as default } from '@/screens/inventory/movements/OnlineMovementsScreen';
