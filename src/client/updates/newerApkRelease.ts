import { isObject } from '@/rules/jsonObject';

/** A package that can be installed over this app. */
export interface ApkRelease {
  versionCode: number;
  version: string;
  url: string;
  notes: string;
}

/** What the server's manifest offers, when it is newer than the installed build. */
export function newerApkRelease(manifest: unknown, installed: unknown): ApkRelease | null {
  const build = wholeNumber(installed);
  if (build === null || build <= 0 || !isObject(manifest)) return null;
  const { url, version, notes } = manifest;
  const versionCode = wholeNumber(manifest.versionCode);
  if (versionCode === null || versionCode <= build) return null;
  if (typeof url !== 'string' || !url.startsWith('https://')) return null;
  return {
    versionCode,
    version: typeof version === 'string' ? version : String(versionCode),
    url,
    notes: typeof notes === 'string' ? notes : '',
  };
}

function wholeNumber(value: unknown): number | null {
  const number = typeof value === 'string' && value.trim() !== '' ? Number(value) : value;
  return typeof number === 'number' && Number.isInteger(number) ? number : null;
}
