/** What a test made the app report, as a developer would find it there. */
export const reported: unknown[] = [];

export function reportCrash(error: unknown): void {
  reported.push(error);
}
