export { OnlineStockScreen as default } from '@/screens/inventory/stock/OnlineStockScreen';
