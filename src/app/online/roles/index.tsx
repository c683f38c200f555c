export { OnlineRolesScreen as default } from '@/screens/admin/roles/OnlineRolesScreen';
