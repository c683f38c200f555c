import type { CompanyProfile } from '@/client/settings/tenantSettings';
import { isEmail } from '@/rules/isEmail';

export function profileErrors({ name, email, website }: Pick<CompanyProfile, 'name' | 'email' | 'website'>) {
  return {
    name: name.trim().length < 2 ? 'Enter the company name' : undefined,
    email: isOther(email, isEmail) ? 'Enter a valid email address' : undefined,
    website: isOther(website, isWebsite) ? 'Start with http:// or https://' : undefined,
  };
}

function isWebsite(text: string): boolean {
  return /^https?:\/\/\S+$/i.test(text);
}

/** Neither this nor nothing. */
function isOther(text: string, isThis: (text: string) => boolean): boolean {
  return text.trim() !== '' && !isThis(text.trim());
}
