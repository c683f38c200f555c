export { OnlineSessionsScreen as default } from '@/screens/pos/sessions/OnlineSessionsScreen';
