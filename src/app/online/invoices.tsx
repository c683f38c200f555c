export { OnlineInvoicesScreen as default } from '@/screens/invoices/list/OnlineInvoicesScreen';
