export { SettingsPageScreen as default } from '@/screens/admin/settings/SettingsPageScreen';
