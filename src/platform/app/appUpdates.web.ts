/** A page is always the newest: a browser has nothing to install. */
export async function installPackage(): Promise<void> {
  throw new Error('A browser installs no packages.');
}

export async function isCodeWaiting(): Promise<boolean> {
  return false;
}

export async function restartWithNewCode(): Promise<void> {
  location.reload();
}
