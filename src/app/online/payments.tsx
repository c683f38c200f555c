export { OnlinePaymentsScreen as default } from '@/screens/customers/payments/OnlinePaymentsScreen';
