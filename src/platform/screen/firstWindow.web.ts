/** A browser keeps its own bars outside of the page. */
export const firstWindow = {
  frame: { x: 0, y: 0, width: 0, height: 0 },
  insets: { top: 0, left: 0, right: 0, bottom: 0 },
};
