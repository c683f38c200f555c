import { later } from './engine';
import { guarded } from './faults';
import { drawField, setField } from './fields';
import { dropLostFocus, focusOn, layOut, leave, openKeyboard } from './focus';
import { isSame, layoutOf, placeAll } from './layout';
import { drawScroll, scrollTo } from './scrolling';
import { currentRun, rootTag } from './tasks';
import { currentEventPriority, handleEventsWith, isInput, rectOf, roots, textOf, type Fiber, type View } from './views';
import { FRAME_MS } from './waiting';

type Measured = (...box: number[]) => void;

const commands: (() => void)[] = [];
let isFrameDue = false;

/** Commands run at the next frame, before it shows what React has drawn: MountItemDispatcher.kt. */
function expectFrame(): void {
  if (isFrameDue) return;
  isFrameDue = true;
  later(() => {
    isFrameDue = false;
    for (const command of commands.splice(0)) command();
    for (const views of roots.values()) views.forEach(show);
    dropLostFocus();
  }, FRAME_MS);
}

function show(view: View): void {
  const { family, props, children } = view;
  const isNew = !family.laidOut;
  const layout = layoutOf(view);
  const moved = !isSame(layout, family.laidOut);
  family.laidOut = layout;
  children.forEach(show);
  if (family.view === 'RCTScrollView') drawScroll(view);
  if (!isInput(view)) return;
  if (isNew && props.autoFocus) focusOn(view);
  drawField(view);
  if (moved) layOut(view);
}

function perform(view: View, name: string, given: unknown[]): void {
  if (name === 'focus') focusOn(view);
  if (name === 'blur') {
    leave(view);
    // Even if another field has the focus by now: ReactEditText.clearFocusAndMaybeRefocus.
    openKeyboard(false);
  }
  if (name === 'setTextAndSelection') setField(view, given);
  if (view.family.view !== 'RCTScrollView') return;
  if (name === 'scrollTo') scrollTo(view, Number(given[1]));
  if (name === 'scrollToEnd') scrollTo(view, Infinity);
}

function boxOf(view: View | null | undefined): [number, number, number, number] {
  const { x, y, width, height } = rectOf(view);
  return [x, y, width, height];
}

/** React sends null for properties that a view no longer has. */
function copy({ family, props }: View, children: View[], changed: object = {}): View {
  const known = Object.entries({ ...props, ...changed }).filter(([, value]) => value !== null);
  return { family, props: Object.fromEntries(known), children };
}

const measuring = {
  measure: (view: View, done: Measured) => done(...boxOf(view), ...boxOf(view).slice(0, 2)),
  measureInWindow: (view: View, done: Measured) => done(...boxOf(view)),
  measureLayout(view: View, to: View, _failed: unknown, done: Measured) {
    const [x, y, width, height] = boxOf(view);
    done(x - rectOf(to).x, y - rectOf(to).y, width, height);
  },
  getBoundingClientRect: boxOf,
  setNativeProps(view: View, changed: object) {
    Object.assign(view.props, changed);
  },
  compareDocumentPosition: () => 0,
};

export const documentTree = {
  ...measuring,
  getChildNodes: (view: View) => view.children.map((child) => child.family.handle),
  getTextContent: textOf,
  isConnected: () => true,
  getParentNode: () => null,
  linkRootNode: () => null,
};

Object.assign(globalThis, {
  nativeFabricUIManager: {
    ...measuring,
    unstable_DefaultEventPriority: 0,
    unstable_DiscreteEventPriority: 1,
    unstable_ContinuousEventPriority: 2,
    unstable_IdleEventPriority: 3,
    unstable_getCurrentEventPriority: currentEventPriority,
    registerEventHandler: handleEventsWith,
    createNode: (tag: number, view: string, _root: number, props: object, handle: Fiber): View => ({
      family: { tag, view, handle, run: currentRun() },
      props: { ...props },
      children: [],
    }),
    cloneNodeWithNewChildren: (view: View) => copy(view, []),
    cloneNodeWithNewProps: (view: View, changed: object) => copy(view, view.children, changed),
    cloneNodeWithNewChildrenAndProps: (view: View, changed: object) => copy(view, [], changed),
    appendChild(view: View, child: View) {
      view.children.push(child);
    },
    createChildSet: (): View[] => [],
    appendChildToSet(set: View[], child: View) {
      set.push(child);
    },
    completeRoot(root: number, children: View[]) {
      // An app that was closed may still want to draw.
      if (root !== rootTag()) return;
      roots.set(root, children);
      placeAll(children);
      expectFrame();
    },
    dispatchCommand(view: View, name: string, given: unknown[]) {
      commands.push(() => perform(view, name, given));
      expectFrame();
    },
    setIsJSResponder() {},
    sendAccessibilityEvent() {},
    findNodeAtPoint: (_view: View, _x: number, _y: number, done: (found: null) => void) => done(null),
    findShadowNodeByTag_DEPRECATED: () => null,
    configureNextLayoutAnimation(_config: unknown, done: () => void) {
      later(() => guarded(done));
    },
  },
});
