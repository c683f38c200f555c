import type { ShopProfile } from '@/rules/records/TenantRecord';
import { str, type Untrusted } from '@/rules/wire';

import { html, type Html } from './html';

/** What a letterhead shows beside name and address; an empty text for what the workspace left out. */
export interface CompanyExtras {
  logo: string;
  tagline: string;
  registry: string;
  web: string;
}

export const NO_EXTRAS: CompanyExtras = { logo: '', tagline: '', registry: '', web: '' };

export function companyExtras(tenant: Untrusted<ShopProfile> | null, { withTin = true } = {}): CompanyExtras {
  const text = (field: keyof ShopProfile, prefix = '') => {
    const value = str(tenant?.[field])?.trim();
    return value ? prefix + value : '';
  };
  return {
    logo: text('logo_url'),
    tagline: text('tagline'),
    registry: joined(
      withTin ? text('tin', 'TIN ') : '',
      text('fda_license_no', 'FDA LTO '),
      text('business_permit_no', 'Permit '),
    ),
    web: joined(text('email'), text('website')),
  };
}

export function logoHtml({ logo }: CompanyExtras, style = LOGO_STYLE): Html {
  return logo ? html`<img src="${logo}" alt="" style="${style}" />` : html``;
}

const LOGO_STYLE = 'display: block; height: 44px; max-width: 140px; margin-bottom: 6px; object-fit: contain';

export function extraLinesHtml({ tagline, web, registry }: CompanyExtras, showWeb: boolean, style = LINE_STYLE): Html {
  return html`${tagline ? html`<div style="${style}"><i>${tagline}</i></div>` : ''}${
    showWeb && web ? html`<div style="${style}">${web}</div>` : ''
  }${registry ? html`<div style="${style}">${registry}</div>` : ''}`;
}

const LINE_STYLE = 'margin-top: 2px; font-size: 10px; color: #6b6b7b';

export function joined(...texts: string[]): string {
  return texts.filter(Boolean).join(' · ');
}
