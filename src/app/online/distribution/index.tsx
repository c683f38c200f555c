export { OnlineDistributionScreen as default } from '@/screens/inventory/distribution/OnlineDistributionScreen';
