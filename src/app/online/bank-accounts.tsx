export { OnlineBankAccountsScreen as default } from '@/screens/admin/bankAccounts/OnlineBankAccountsScreen';
