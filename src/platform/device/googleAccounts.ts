type Library = typeof import('@react-native-google-signin/google-signin');

let picker: Library['GoogleSignin'] | undefined;

export const hasGoogleAccounts = true;

/** Lets a person choose an account of the phone. Null: they have changed their mind. */
export async function pickGoogleAccount(webClientId: string): Promise<{ idToken: string | null } | null> {
  const accounts = (picker ??= openPicker(webClientId));
  await accounts.hasPlayServices({ showPlayServicesUpdateDialog: true });
  // Otherwise the last account would be taken without a question.
  await accounts.signOut().catch(() => {});
  const choice = await accounts.signIn();
  return choice.type === 'success' ? { idToken: choice.data.idToken } : null;
}

// Only who signs in this way pays for reading its code.
function openPicker(webClientId: string) {
  const { GoogleSignin } = require('@react-native-google-signin/google-signin') as Library;
  GoogleSignin.configure({ webClientId });
  return GoogleSignin;
}
