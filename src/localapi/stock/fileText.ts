/** The text of a picked file by its address. */
export async function fileText(address: string): Promise<string> {
  return (await fetch(address)).text();
}
