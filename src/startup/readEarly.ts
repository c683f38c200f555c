export interface EarlyRead<T> {
  begin: () => void;
  take: () => T | Promise<T>;
}

/** What a first screen asks is read before that screen is there. The answer is taken once; later ones are read anew. */
export function readEarly<T>(read: () => Promise<T>): EarlyRead<T> {
  let early: { answer: T | Promise<T> } | undefined;
  return {
    async begin() {
      const reading = { answer: read() as T | Promise<T> };
      early = reading;
      try {
        reading.answer = await reading.answer;
      } catch {
        // Whoever has taken it hears of it. Nobody else gets a failure of long ago.
        if (early === reading) early = undefined;
      }
    },
    take() {
      const { answer } = early ?? { answer: read() };
      early = undefined;
      return answer;
    },
  };
}
