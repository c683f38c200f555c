export { OnlineCustomerScreen as default } from '@/screens/customers/detail/OnlineCustomerScreen';
