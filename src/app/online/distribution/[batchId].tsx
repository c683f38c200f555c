export { OnlineBatchDistributionScreen as default } from '@/screens/inventory/distribution/trace/OnlineBatchDistributionScreen';
