import { runInApp } from './waiting';

interface Callable {
  emit: (name: string, body?: unknown) => void;
}

/** What the app lets the native side call. */
export const callable: Record<string, () => Callable> = {};

/** Tells the app of something outside of its views. */
export function emit(name: string, body?: unknown): void {
  runInApp(() => callable.RCTDeviceEventEmitter?.().emit(name, body));
}
