export { NotBuiltScreen as default } from '@/screens/NotBuiltScreen';
