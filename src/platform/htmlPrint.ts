import { printAsync, printToFileAsync } from 'expo-print';
import { isAvailableAsync, shareAsync } from 'expo-sharing';

/** Opens the print dialog, and is done when it closes. */
export async function printDocument(html: string): Promise<void> {
  await printAsync({ html });
}

export async function shareAsPdf(html: string, dialogTitle: string): Promise<void> {
  const { uri } = await printToFileAsync({ html });
  if (await isAvailableAsync()) {
    await shareAsync(uri, { mimeType: 'application/pdf', dialogTitle, UTI: 'com.adobe.pdf' });
  }
}
