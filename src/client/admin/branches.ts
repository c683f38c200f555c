/*
 * Reads branches page by page or all at once, and saves them from a form. A wire record becomes a
 * row with nulls for what is missing, then a draft with blanks in their place, and on saving a
 * body in which blanks are nulls again. The signed-in session keeps branch names of its own, so a
 * save that changes the name also updates it there.
 */
import { allPages } from '@/client/http/allPages';
import { api } from '@/client/http/api';
import { EP } from '@/client/http/endpoints';
import { saverOf, type Edited } from '@/client/http/putChanges';
import { renameBranch } from '@/client/session/currentBranch';
import type { BranchRecord } from '@/rules/records/SettingsRecords';
import { num, pageOf, record, str, text, withBlanks, type Page } from '@/rules/wire';

/** One of the places where a business sells. */
export interface BranchRow {
  id: string;
  name: string;
  code: string | null;
  addressLine1: string | null;
  addressLine2: string | null;
  city: string | null;
  state: string | null;
  country: string | null;
  postalCode: string | null;
  dohCertificateNo: string | null;
  healthRegion: string | null;
  phicAccreditationNo: string | null;
  phone: string | null;
  email: string | null;
  isMain: boolean;
  isActive: boolean;
  usersCount: number;
}

/** A branch as its form holds it. */
export interface BranchDraft {
  /** Undefined for a new branch. */
  id?: string;
  name: string;
  code: string;
  phone: string;
  email: string;
  line1: string;
  line2: string;
  city: string;
  state: string;
  country: string;
  postal: string;
  doh: string;
  region: string;
  phic: string;
  isMain: boolean;
  isActive: boolean;
}

/**
 * It has no `id`, which is what marks a draft as new.
 */
export const NEW_BRANCH: BranchDraft = {
  name: '',
  code: '',
  phone: '',
  email: '',
  line1: '',
  line2: '',
  city: '',
  state: '',
  country: '',
  postal: '',
  doh: '',
  region: '',
  phic: '',
  isMain: false,
  isActive: true,
};

interface BranchQuery {
  page: number;
  perPage?: number;
  search?: string;
  /** "1" or "0", or empty for all. */
  active?: string;
}

export async function fetchBranches({ page, perPage = 20, search, active }: BranchQuery): Promise<Page<BranchRow>> {
  // "0" is a text that isn't empty, so it passes the check and becomes the number 0, asking for
  // inactive branches. An empty choice becomes undefined, as does an empty search.
  const params = {
    page,
    per_page: perPage,
    search: search || undefined,
    is_active: active ? Number(active) : undefined,
  };
  return pageOf((await api.get<unknown>(EP.ADMIN.BRANCHES, { params })).data, mapBranch);
}

export async function fetchBranchOptions(): Promise<BranchRow[]> {
  // With 100 rows a page, 250 branches take three pages instead of the 13 that the default size of
  // 20 would need.
  return allPages((page) => fetchBranches({ page, perPage: 100 }));
}

const save = saverOf(EP.ADMIN.BRANCHES, EP.ADMIN.BRANCH, branchBody, {
  // Looks through all pages, because a branch beyond the first page would otherwise seem to be
  // gone.
  read: async ({ id }) => (await fetchBranchOptions()).map(branchDraft).find((branch) => branch.id === id),
});

export async function saveBranch(draft: Edited<BranchDraft>, key: string): Promise<void> {
  // Awaited first, so a save that fails leaves the name in the session as it was.
  await save(draft, key);
  const { id, name, opened } = draft;
  // A new branch has no id yet and is skipped. Without an `opened` state to compare with, the name
  // counts as changed. It is trimmed as in the body, so that the session and the backend hold the
  // same text.
  if (id !== undefined && name !== opened?.name) renameBranch(id, name.trim());
}

/**
 * A record without `is_active` counts as active, and one without `is_main` as not the main branch.
 */
export function mapBranch(wire: unknown): BranchRow {
  const branch = record<BranchRecord>(wire);
  return {
    id: text(branch.id),
    name: text(branch.name),
    code: str(branch.code),
    addressLine1: str(branch.address_line1),
    addressLine2: str(branch.address_line2),
    city: str(branch.city),
    state: str(branch.state),
    country: str(branch.country),
    postalCode: str(branch.postal_code),
    dohCertificateNo: str(branch.doh_certificate_no),
    healthRegion: str(branch.health_region),
    phicAccreditationNo: str(branch.phic_accreditation_no),
    phone: str(branch.phone),
    email: str(branch.email),
    isMain: Boolean(branch.is_main),
    isActive: branch.is_active !== false,
    usersCount: num(branch.users_count),
  };
}

export function branchDraft(branch: BranchRow): BranchDraft {
  // The form fields need strings, so the nulls have to go before the row is spread.
  const row = withBlanks(branch);
  // The spread covers the fields that have the same name in both types; the six others are renamed
  // by hand. It also carries along row fields that the draft doesn't declare, such as
  // `usersCount`.
  return {
    ...row,
    line1: row.addressLine1,
    line2: row.addressLine2,
    postal: row.postalCode,
    doh: row.dohCertificateNo,
    region: row.healthRegion,
    phic: row.phicAccreditationNo,
  };
}

/** An emptied field clears the stored value. */
function branchBody(draft: BranchDraft) {
  // Built field by field, so the extra row fields that `branchDraft` carries along aren't sent.
  return {
    name: draft.name.trim(),
    code: draft.code.trim() || null,
    address_line1: draft.line1.trim() || null,
    address_line2: draft.line2.trim() || null,
    city: draft.city.trim() || null,
    state: draft.state.trim() || null,
    country: draft.country.trim() || null,
    postal_code: draft.postal.trim() || null,
    doh_certificate_no: draft.doh.trim() || null,
    health_region: draft.region.trim() || null,
    phic_accreditation_no: draft.phic.trim() || null,
    phone: draft.phone.trim() || null,
    email: draft.email.trim() || null,
    is_main: draft.isMain,
    is_active: draft.isActive,
  };
}
