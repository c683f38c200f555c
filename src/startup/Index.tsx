import { Redirect } from 'expo-router';

/** The screen of "/". */
export function Index() {
  return <Redirect href="/online/dashboard" />;
}
