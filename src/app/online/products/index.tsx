export { OnlineProductsScreen as default } from '@/screens/products/list/OnlineProductsScreen';
