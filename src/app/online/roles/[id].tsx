export { RolePermissionsScreen as default } from '@/screens/admin/roles/RolePermissionsScreen';
