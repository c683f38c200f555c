export { ProductFormScreen as default } from '@/screens/products/form/ProductFormScreen';
