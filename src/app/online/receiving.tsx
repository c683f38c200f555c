export { OnlineReceivingScreen as default } from '@/screens/inventory/receiving/OnlineReceivingScreen';
