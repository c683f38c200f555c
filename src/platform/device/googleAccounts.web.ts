/** The account picker is a part of Android. */
export const hasGoogleAccounts = false;

export async function pickGoogleAccount(_webClientId: string): Promise<{ idToken: string | null } | null> {
  return null;
}
