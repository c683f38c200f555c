import { File } from 'expo-file-system';

/** The text of a picked file by its address. */
export async function fileText(address: string): Promise<string> {
  return new File(address).text();
}
