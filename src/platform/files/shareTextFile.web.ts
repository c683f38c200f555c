/** A browser puts it among its downloads. */
export async function shareTextFile(name: string, text: string, mimeType: string): Promise<void> {
  const address = URL.createObjectURL(new Blob([text], { type: mimeType }));
  const link = document.createElement('a');
  link.href = address;
  link.download = name;
  link.click();
  // The download may begin only after the click.
  setTimeout(() => URL.revokeObjectURL(address), 60_000);
}
