export { OnlineSuppliersScreen as default } from '@/screens/inventory/suppliers/OnlineSuppliersScreen';
