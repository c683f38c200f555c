export { GoodsReceiptDetailScreen as default } from '@/screens/inventory/receiving/detail/GoodsReceiptDetailScreen';
