export { AccountScreen as default } from '@/screens/admin/account/AccountScreen';
