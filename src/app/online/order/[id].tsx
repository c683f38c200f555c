export { OrderDetailScreen as default } from '@/screens/orders/detail/OrderDetailScreen';
