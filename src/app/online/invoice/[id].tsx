export { OnlineInvoiceScreen as default } from '@/screens/invoices/detail/OnlineInvoiceScreen';
