export { OnlineNewAdjustmentScreen as default } from '@/screens/inventory/adjustments/OnlineNewAdjustmentScreen';
