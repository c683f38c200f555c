export { ReceiveNewScreen as default } from '@/screens/inventory/receiving/entry/ReceiveNewScreen';
