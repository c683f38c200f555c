export { OnlineBranchCatalogScreen as default } from '@/screens/products/branchCatalogue/OnlineBranchCatalogScreen';
