export { OnlineBranchesScreen as default } from '@/screens/admin/branches/OnlineBranchesScreen';
