import { later } from './engine';
import { guarded } from './faults';
import { frame, place } from './layout';
import { currentRun } from './tasks';
import {
  currentEventPriority,
  handleEventsWith,
  PRESSED,
  send,
  textOf,
  type Fiber,
  type Rect,
  type View,
} from './views';

type Measured = (...box: number[]) => void;

const roots = new Map<number, View[]>();
const nowhere: Rect = { x: 0, y: 0, width: 0, height: 0 };

/** What the app draws now. */
export function drawn(): View[] {
  return [...roots.values()].flat();
}

export function clearScreen(): void {
  roots.clear();
}

/** A view that React hasn't drawn yet, or has removed, has no place. */
export function rectOf(view: View | null | undefined): Rect {
  return view?.family?.rect ?? nowhere;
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
      family: { tag, view, handle, run: currentRun(), typings: 0 },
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
      roots.set(root, children);
      for (const child of children) place(child, 0, 0, frame.width, frame.height);
    },
    dispatchCommand(view: View, name: string, given: unknown[]) {
      if (name === 'setTextAndSelection' && typeof given[1] === 'string') view.family.typed = given[1];
      if (name === 'focus') later(() => send(view, 'topFocus', {}, PRESSED));
      if (name === 'blur') later(() => send(view, 'topBlur', {}, PRESSED));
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
