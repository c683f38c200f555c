/** What was printed: pages as HTML, and what each connection to a receipt printer carried. */
export const prints: string[] = [];
