import type { View } from 'react-native';

const STEPS: Readonly<Record<string, number>> = { ArrowRight: 1, ArrowDown: 1, ArrowLeft: -1, ArrowUp: -1, ' ': 0 };

/** In a group of radio buttons the arrows choose the next one, and the space bar the focused one. */
export function watchRadioKeys(group: View | null): () => void {
  if (!(group instanceof HTMLElement)) return () => {};
  const press = (event: KeyboardEvent) => {
    const step = STEPS[event.key];
    const radios = [...group.querySelectorAll<HTMLElement>('[role=radio]:not([aria-disabled=true])')];
    const place = radios.findIndex((radio) => radio === event.target);
    if (step === undefined || place < 0) return;
    event.preventDefault();
    const next = radios[(place + step + radios.length) % radios.length];
    next?.focus();
    next?.click();
  };
  group.addEventListener('keydown', press);
  return () => group.removeEventListener('keydown', press);
}
