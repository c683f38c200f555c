export { OnlineExpiryScreen as default } from '@/screens/inventory/expiry/OnlineExpiryScreen';
