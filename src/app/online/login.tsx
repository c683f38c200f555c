export { OnlineLoginScreen as default } from '@/startup/online/OnlineLoginScreen';
