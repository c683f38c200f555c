import { File } from 'expo-file-system';

/** Android's `fetch` reads no files. */
export async function fileText(address: string): Promise<string> {
  return new File(address).text();
}
