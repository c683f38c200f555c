export { OnlineUnitsScreen as default } from '@/screens/admin/units/OnlineUnitsScreen';
