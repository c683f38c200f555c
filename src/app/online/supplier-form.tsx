export { SupplierFormScreen as default } from '@/screens/inventory/suppliers/SupplierFormScreen';
