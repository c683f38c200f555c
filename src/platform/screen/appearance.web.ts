/** Makes the browser's own parts (scroll bars, form fields, the bare page) follow the app's choice. */
export function setDeviceAppearance(choice: 'light' | 'dark' | 'system'): void {
  document.documentElement.style.colorScheme = choice === 'system' ? 'light dark' : choice;
}
