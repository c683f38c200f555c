export { ReceiveNewScreen as default } from '@/screens/inventory/receiving/ReceiveNewScreen';
