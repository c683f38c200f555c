import { nativeNow, print } from './host/engine';
import { buttons, goBack, inputs, pressOn, typeInto, wait } from './host/phone';
import { startShop } from './shop';

const MINUTES = 3;
const TEXTS = ['12', 'Rice', '100', '2026-01-02', '1.5', 'x', ''];
/** Buttons that would only lead out of the shop. */
const LEFT_ALONE = /sign out|log out|erase|restore|close shift|another account|switch (device )?mode|end session/i;

export default async function randomPresses(): Promise<void> {
  await startShop({ withSampleData: true });
  await pressAtRandom();
}

/**
 * Presses whatever was pressed least, and types random texts. Each fault is reported with the latest presses.
 * `meanwhile` runs before each press.
 */
export async function pressAtRandom(meanwhile?: () => Promise<void>): Promise<void> {
  const presses = new Map<string, number>();
  const often = ({ name }: { name: string }) => presses.get(kindOf(name)) ?? 0;
  for (const end = nativeNow() + MINUTES * 60_000; nativeNow() < end;) {
    await meanwhile?.();
    const open = buttons().filter(({ name }) => !LEFT_ALONE.test(name));
    const fewest = Math.min(...open.map(often));
    const button = any(open.filter((one) => often(one) === fewest));
    if (!button || Math.random() < 0.1) {
      goBack();
      await wait(200);
      continue;
    }
    const input = any(inputs());
    if (input && Math.random() < 0.3) await typeInto(input, any(TEXTS) ?? '', Math.random() < 0.3);
    presses.set(kindOf(button.name), often(button) + 1);
    await pressOn(button.view, button.name);
    await wait(Math.random() < 0.25 ? 700 : 100);
  }
  print(`${presses.size} kinds of buttons pressed`);
}

/** All buttons of products count as one. */
function kindOf(name: string): string {
  return name.replaceAll(/\d+/g, '#').slice(0, 40);
}

export function any<One>(list: readonly One[]): One | undefined {
  return list[Math.floor(Math.random() * list.length)];
}
