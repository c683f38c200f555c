// Draws every icon of the app from one mark: `node assets/draw.mjs`, with Chromium on the PATH or named in CHROMIUM.
import { chromium } from '@playwright/test';

import { findChromium } from '../scripts/run.mjs';

const ground = `
  <linearGradient id="ground" x1="0" y1="0" x2="1" y2="1">
    <stop offset="0" stop-color="#1c9a4b"/><stop offset="1" stop-color="#0f5f2e"/>
  </linearGradient>`;
const square = (radius) => `<rect width="1024" height="1024" rx="${radius}" fill="url(#ground)"/>`;

/** A rounded Q around a bar code; the gap beside its tail is cut out, so it stands on any ground. */
const mark = (scale, tail = '#a3e635') => `
  <mask id="gap" maskUnits="userSpaceOnUse" x="0" y="0" width="1024" height="1024">
    <rect width="1024" height="1024" fill="#fff"/>
    <path d="M655 655 782 782" stroke="#000" stroke-width="196" stroke-linecap="round"/>
  </mask>
  <g transform="translate(512 512) scale(${scale}) translate(-527 -527)" fill="none" stroke="#fff" stroke-linecap="round">
    <g mask="url(#gap)">
      <rect x="255" y="255" width="514" height="514" rx="182" stroke-width="94"/>
      <path d="M420 410v204M604 410v150" stroke-width="46"/><path d="M512 410v204" stroke-width="62"/>
    </g>
    <path d="M655 655 782 782" stroke="${tail}" stroke-width="104"/>
  </g>`;

const ICONS = {
  'assets/icon.png': [1024, square(230) + mark(1)],
  'assets/splash-icon.png': [512, square(230) + mark(1)],
  'assets/favicon.png': [96, square(230) + mark(1.15)],
  'assets/android-icon-background.png': [512, square(0)],
  'assets/android-icon-foreground.png': [1024, mark(0.64)],
  'assets/android-icon-monochrome.png': [1024, mark(0.64, '#fff')],
  'src/kit/appIcon.png': [288, square(230) + mark(1)],
};

const browser = await chromium.launch({ executablePath: findChromium() });
const page = await browser.newPage();
for (const [path, [size, drawing]] of Object.entries(ICONS)) {
  await page.setViewportSize({ width: size, height: size });
  await page.setContent(
    `<body style="margin:0"><svg viewBox="0 0 1024 1024" style="display:block"><defs>${ground}</defs>${drawing}</svg>`,
  );
  await page.screenshot({ path, omitBackground: true });
}
await browser.close();
