import { expect, test, type Locator, type Page } from '@playwright/test';

/** What can lie over a page, by its section and the button that opens it. */
const SHEETS = [
  ['sheets', 'Danger'],
  ['sheets', 'Form sheet'],
  ['fields', 'Pick expiry date from calendar'],
  ['pickers', 'Add products'],
  ['lists', 'Open SI-000001'],
] as const;

test('every word of the kit can be read, in light and in dark', async ({ page }) => {
  const sections = await openGallery(page);
  for (const name of await sections.allTextContents()) {
    await sections.filter({ hasText: name }).click();
    await expectReadableWords(page, name);
  }
});

test('every word on a sheet can be read, in light and in dark', async ({ page }) => {
  const sections = await openGallery(page);
  for (const [section, opener] of SHEETS) {
    await sections.filter({ hasText: section }).click();
    await page.getByRole('button', { name: opener, exact: true }).click();
    await expect(page.getByRole('dialog')).toBeVisible();
    await expectReadableWords(page, opener);
    await page.keyboard.press('Escape');
    await expect(page.getByRole('dialog')).toHaveCount(0);
  }
});

async function openGallery(page: Page): Promise<Locator> {
  await page.goto('/?gallery=controls');
  const sections = page
    .getByRole('navigation')
    .getByRole('button')
    .filter({ hasNotText: /^(Dark|Light)$/ });
  await expect(sections.first()).toBeVisible();
  return sections;
}

async function expectReadableWords(page: Page, where: string): Promise<void> {
  // Some parts first ask for their content.
  await page.waitForTimeout(400);
  for (const colorScheme of ['light', 'dark'] as const) {
    await page.emulateMedia({ colorScheme });
    const faint = async () => (await page.evaluate(readWords)).filter((words) => contrast(words) < 4.5);
    await expect.poll(faint, { message: `${where}, ${colorScheme}` }).toEqual([]);
  }
}

interface DrawnWords {
  text: string;
  ink: string;
  /** The elements around the words, the outermost first. */
  boxes: { fill: string; opacity: number }[];
}

/** All words that the page draws, except those on disabled controls. */
function readWords(): DrawnWords[] {
  const words: DrawnWords[] = [];
  for (const element of document.querySelectorAll('body *')) {
    const typed =
      element instanceof HTMLTextAreaElement || (element instanceof HTMLInputElement && element.type !== 'checkbox');
    const field = typed ? element : null;
    const own = [...element.childNodes].filter((node) => node.nodeType === Node.TEXT_NODE);
    const text = (field ? field.value || field.placeholder : own.map((node) => node.textContent).join('')).trim();
    const off = element.closest(
      '[inert], [aria-disabled="true"], [aria-busy="true"], :disabled, script, style, noscript',
    );
    if (text === '' || off || !element.checkVisibility()) continue;
    const boxes: DrawnWords['boxes'] = [];
    for (let box: Element | null = element; box; box = box.parentElement) {
      const { backgroundColor, opacity } = getComputedStyle(box);
      boxes.unshift({ fill: backgroundColor, opacity: Number(opacity) });
    }
    words.push({ text, ink: getComputedStyle(element, field?.value === '' ? '::placeholder' : null).color, boxes });
  }
  return words;
}

type Color = readonly number[];

function contrast({ ink, boxes }: DrawnWords): number {
  const { ground, words } = paint(boxes, readColor(ink), [255, 255, 255]);
  const [darker = 0, lighter = 0] = [lightness(ground), lightness(words)].sort((one, other) => one - other);
  return lighter / darker;
}

/** The colours of the words and of their background, once the boxes are drawn over each other. */
function paint([box, ...inner]: DrawnWords['boxes'], ink: Color, below: Color): { ground: Color; words: Color } {
  if (!box) return { ground: below, words: over(ink, below) };
  const { ground, words } = paint(inner, ink, over(readColor(box.fill), below));
  return { ground: over([...ground, box.opacity], below), words: over([...words, box.opacity], below) };
}

function over([red = 0, green = 0, blue = 0, opacity = 1]: Color, below: Color): Color {
  return [red, green, blue].map((part, index) => part * opacity + (below[index] ?? 0) * (1 - opacity));
}

function readColor(color: string): Color {
  return color.match(/[\d.]+/g)?.map(Number) ?? [];
}

function lightness(color: Color): number {
  const [red = 0, green = 0, blue = 0] = color.map((part) =>
    part <= 10 ? part / 255 / 12.92 : ((part / 255 + 0.055) / 1.055) ** 2.4,
  );
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue + 0.05;
}
