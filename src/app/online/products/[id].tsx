export { ProductDetailScreen as default } from '@/screens/products/detail/ProductDetailScreen';
