import type { AuthTenant } from '@/rules/records/AuthUser';
import { bool, str } from '@/rules/wire';

import { companyExtras } from './companyExtras';
import type { LetterheadInput } from './letterhead';

interface SendingBranch {
  name: string;
  address: string | null;
  phone: string | null;
}

/**
 * The shop in the heading of its documents, or the branch that sends one, depending on the shop's settings. Contact
 * details only show if the shop wants them.
 */
export function senderOf(tenant: AuthTenant, branch: SendingBranch | null = null): LetterheadInput {
  const { preferences, address, city, province, postal_code: postalCode } = tenant;
  const shop = {
    name: tenant.name,
    address: [address, city, province, postalCode].flatMap((part) => str(part) ?? []).join(', ') || null,
    phone: str(tenant.phone),
  };
  const heads = (preferences?.print_header_source ?? 'branch') === 'branch' && branch?.name;
  const sender = heads ? branch : shop;
  const showsContact = bool(preferences?.print_show_branch_contact, false);
  return {
    businessName: sender.name,
    address: showsContact ? sender.address : null,
    contactNumber: showsContact ? sender.phone : null,
    tin: str(tenant.tin),
    vatRegistered: bool(tenant.vat_registered, false),
    extras: companyExtras(tenant, { withTin: false }),
  };
}
