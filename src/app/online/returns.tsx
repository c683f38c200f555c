export { ReturnsScreen as default } from '@/screens/returns/ReturnsScreen';
