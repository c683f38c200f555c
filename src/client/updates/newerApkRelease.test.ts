import { expect, test } from 'vitest';

import { newerApkRelease } from './newerApkRelease';

const url = 'https://updates.example.com/app.apk';
const release = { versionCode: 42, version: '42', url, notes: '' };

test.each<[string, unknown, unknown, object | null]>([
  ['a build number as a text', { versionCode: '42', url }, '41', release],
  [
    'a version with notes',
    { versionCode: 42, version: '2.1', url, notes: 'Faster' },
    41,
    { ...release, version: '2.1', notes: 'Faster' },
  ],
  ['the installed build', { versionCode: 42, url }, '42', null],
  ['an older build', { versionCode: 41, url }, '42', null],
  ['an unsafe address', { versionCode: 42, url: 'http://updates.example.com/app.apk' }, '41', null],
  ['no address', { versionCode: 42 }, '41', null],
  ['half a build', { versionCode: 42.5, url }, '41', null],
  ['no build number', { versionCode: null, url }, '41', null],
  ['an unknown installed build', { versionCode: 42, url }, '', null],
  ['an installed build 0', { versionCode: 42, url }, 0, null],
  ['a page in place of the manifest', '<html>', '41', null],
])('%s', (_what, manifest, installed, expected) => {
  expect(newerApkRelease(manifest, installed)).toEqual(expected);
});
