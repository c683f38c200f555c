export { OnlinePriceLevelsScreen as default } from '@/screens/products/priceLevels/OnlinePriceLevelsScreen';
