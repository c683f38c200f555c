export { OnlineHubScreen as default } from '@/screens/hub/OnlineHubScreen';
