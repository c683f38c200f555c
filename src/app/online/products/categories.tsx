export { OnlineCategoriesScreen as default } from '@/screens/products/categories/OnlineCategoriesScreen';
