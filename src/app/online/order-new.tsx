export { OnlineNewOrderScreen as default } from '@/screens/orders/entry/OnlineNewOrderScreen';
