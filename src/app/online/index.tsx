export { RegisterScreen as default } from '@/screens/pos/register/RegisterScreen';
