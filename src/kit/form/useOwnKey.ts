import { createContext, useContext, useEffect } from 'react';

/** The keys of all drafts on a page. A sheet that is open lies outside of it. */
export const DraftKeysContext = createContext<Set<string> | null>(null);

/** A release doesn't fail: there, the two forms would show each other's typed work. */
const isTried = process.env.NODE_ENV === 'development' || process.env.EXPO_PUBLIC_GALLERY === '1';

/** Fails if two forms of a page would share a draft, even if they are never open together. */
export function useOwnKey(key: string): void {
  const keys = useContext(DraftKeysContext);
  useEffect(() => {
    if (!isTried || !keys) return undefined;
    if (keys.has(key)) throw new Error(`Two forms share the draft "${key}": one of them needs a name of its own.`);
    keys.add(key);
    return () => {
      keys.delete(key);
    };
  }, [keys, key]);
}
