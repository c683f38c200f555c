import type { Page } from '@playwright/test';

/** What a screen reader says about the focused element: its name, its role and its value. */
export async function listen(page: Page): Promise<() => Promise<string>> {
  const browser = await page.context().newCDPSession(page);
  return async () => {
    const { result } = await browser.send('Runtime.evaluate', { expression: 'document.activeElement' });
    const tree = await browser.send('Accessibility.getPartialAXTree', {
      objectId: result.objectId,
      fetchRelatives: false,
    });
    const { name, role, value } = tree.nodes[0] ?? {};
    return [name, role, value].flatMap((said) => said?.value || []).join(', ');
  };
}
