export { OnlineReceivingScreen as default } from '@/screens/inventory/receiving/list/OnlineReceivingScreen';
