export { OnlineOrdersScreen as default } from '@/screens/orders/list/OnlineOrdersScreen';
