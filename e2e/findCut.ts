/** Choices, amounts and dates that are cut off or wrapped, and all broken words. */
export function findCut(): string[] {
  const FIGURE = /\d[.,:/]\d/;
  const scrollsSideways = (element: Element | null): boolean =>
    element !== null &&
    ((element.scrollWidth > element.clientWidth && /auto|scroll/.test(getComputedStyle(element).overflowX)) ||
      scrollsSideways(element.parentElement));
  return [...document.querySelectorAll('body *')].flatMap((element) => {
    const own = [...element.childNodes].filter(({ nodeType }) => nodeType === Node.TEXT_NODE);
    const text = element instanceof HTMLInputElement ? element.value : own.map((node) => node.textContent).join('');
    const isBroken = own.some((node) =>
      [...(node.textContent ?? '').matchAll(/[^\s-]+/g)].some(({ 0: word, index }) => {
        // An address or a code may be longer than any line.
        if (!FIGURE.test(word) && !/^\p{L}+[.,:]?$/u.test(word)) return false;
        const range = document.createRange();
        range.setStart(node, index);
        range.setEnd(node, index + word.length);
        return new Set([...range.getClientRects()].map(({ top }) => Math.round(top))).size > 1;
      }),
    );
    const matters = FIGURE.test(text) || isBroken || (text !== '' && element.closest('[role=tab], [role=radio]'));
    if (!matters || element.closest('script, style, [inert]') || !element.checkVisibility()) return [];
    const { left, right } = element.getBoundingClientRect();
    const { clientWidth, scrollWidth, clientHeight, scrollHeight } = element;
    const hides = getComputedStyle(element).overflow !== 'visible';
    const cut = hides && (scrollWidth > clientWidth + 1 || scrollHeight > clientHeight + 3);
    const beyond = (left < 0 || right > innerWidth + 1) && !scrollsSideways(element.parentElement);
    return cut || beyond || isBroken ? [text] : [];
  });
}
