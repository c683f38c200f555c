/** Whoever has unlocked the app or signed in to it; "" for nobody. */
let person = '';

/** Called whenever that changes. */
export function tellPerson(now: string): void {
  person = now;
}

/**
 * For work that ends with data of the shop on the screen, or outside the app: it must neither open over the lock nor for
 * the next person. Called as the work begins; the result is called before anything opens, and refuses with these words.
 */
export function rememberAsker(words = 'You were signed out before this was ready. Try again.'): () => void {
  const asker = person;
  return () => {
    if (asker === '' || person !== asker) throw new Error(words);
  };
}
