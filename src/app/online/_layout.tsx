export { OnlineLayout as default } from '@/shell/OnlineLayout';
