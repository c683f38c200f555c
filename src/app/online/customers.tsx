export { OnlineCustomersScreen as default } from '@/screens/customers/list/OnlineCustomersScreen';
