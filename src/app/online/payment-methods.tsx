export { OnlinePaymentMethodsScreen as default } from '@/screens/admin/paymentMethods/OnlinePaymentMethodsScreen';
