export async function fileText(address: string): Promise<string> {
  return (await fetch(address)).text();
}
