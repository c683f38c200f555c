export { OnlineAdjustmentsScreen as default } from '@/screens/inventory/adjustments/OnlineAdjustmentsScreen';
