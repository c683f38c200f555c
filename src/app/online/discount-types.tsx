export { OnlineDiscountTypesScreen as default } from '@/screens/admin/discountTypes/OnlineDiscountTypesScreen';
