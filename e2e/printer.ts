import { expect, type Page } from '@playwright/test';

declare global {
  /** How often the page printed one of its frames. */
  var printedFrames: number;
}

/** Must run before the first page opens: nothing else can tell that a browser has printed. */
export async function countPrintedFrames(page: Page): Promise<void> {
  await page.addInitScript(() => {
    globalThis.printedFrames = 0;
    document.addEventListener(
      'load',
      ({ target }) => {
        if (!(target instanceof HTMLIFrameElement) || !target.contentWindow) return;
        target.contentWindow.print = () => {
          globalThis.printedFrames += 1;
        };
      },
      true,
    );
  });
}

export async function openPrinter(page: Page): Promise<void> {
  const manage = page.getByRole('button', { name: 'Manage', exact: true });
  const settings = page.getByRole('button', { name: /^Settings/ });
  await expect(manage.or(settings).first()).toBeVisible();
  if (await manage.isVisible()) await manage.click();
  await settings.click();
  await openSettingsPage(page, 'Receipt printer');
  await expect(page.getByRole('button', { name: 'Print test slip' })).toBeVisible();
}

/** On a phone the settings are a list of pages, on a tablet there is a tab for each. */
export async function openSettingsPage(page: Page, name: string): Promise<void> {
  const row = page.getByRole('button', { name: new RegExp(`^${name}\\.`) });
  await row.or(page.getByRole('tab', { name })).click();
}
