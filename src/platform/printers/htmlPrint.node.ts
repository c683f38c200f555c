/** What would have gone to the print dialog, oldest first. */
export const printedDocuments: string[] = [];

export async function printDocument(html: string): Promise<void> {
  printedDocuments.push(html);
}

export async function shareAsPdf(html: string): Promise<void> {
  printedDocuments.push(html);
}
