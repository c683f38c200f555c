/** Another one with each build: the scripts of the page are named after their content. */
export const codeVersion = Array.from(
  document.querySelectorAll<HTMLScriptElement>('script[defer]'),
  ({ src }) => src,
).join(' ');
