import { expect } from '@playwright/test';

import { startOnline } from './online';
import { test } from './shop';

test('a device signs in to a workspace and finds its pages there', async ({ page }) => {
  await startOnline(page);
  await expect(page).toHaveURL(/online\/dashboard/);
  await expect(page.getByText('Revenue').first()).toBeVisible();
  await page.reload();
  await expect(page.getByText('Revenue').first()).toBeVisible();
});
