export { ProductMovementsScreen as default } from '@/screens/inventory/movements/ProductMovementsScreen';
