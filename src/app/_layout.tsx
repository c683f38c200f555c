export { PagesLayout as default } from '@/startup/PagesLayout';
