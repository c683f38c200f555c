interface EarlyRead<T> {
  begin: () => void;
  take: () => T | Promise<T>;
}

/** Data for a first screen is read before that screen is drawn. The result is used once; later reads are fresh. */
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
