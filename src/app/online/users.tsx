export { OnlineUsersScreen as default } from '@/screens/admin/users/OnlineUsersScreen';
