export { OnlinePriceListScreen as default } from '@/screens/products/priceList/OnlinePriceListScreen';
