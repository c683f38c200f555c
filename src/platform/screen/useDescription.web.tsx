import { useId } from 'react';

/** A browser takes the text from another element: this one has no words of its own that a search could find twice. */
export function useDescription(text = '') {
  const id = useId();
  if (text === '') return { props: {}, element: null };
  return { props: { 'aria-describedby': id }, element: <span hidden id={id} aria-label={text} /> };
}
