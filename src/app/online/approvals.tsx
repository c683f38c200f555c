export { ApprovalsScreen as default } from '@/screens/admin/approvals/ApprovalsScreen';
