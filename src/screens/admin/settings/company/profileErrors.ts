import type { CompanyProfile } from '@/client/settings/tenantSettings';

const EMAIL = /^[^\s@]+@[^\s@]+\.[^\s@]+$/;
const WEBSITE = /^https?:\/\/\S+$/i;

export function profileErrors({ name, email, website }: Pick<CompanyProfile, 'name' | 'email' | 'website'>) {
  return {
    name: name.trim().length < 2 ? 'Enter the company name' : undefined,
    email: isOther(email, EMAIL) ? 'Enter a valid email address' : undefined,
    website: isOther(website, WEBSITE) ? 'Start with http:// or https://' : undefined,
  };
}

/** Something else than this, or nothing. */
function isOther(text: string, form: RegExp): boolean {
  return text.trim() !== '' && !form.test(text.trim());
}
