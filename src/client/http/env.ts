const apiBaseUrl = (process.env.EXPO_PUBLIC_API_BASE_URL ?? 'http://localhost:8000').replace(/\/+$/, '');
const apiPrefix = '/v1';

/** What is fixed when the app is built. */
export const ENV = {
  apiBaseUrl,
  apiPrefix,
  apiUrl: apiBaseUrl + apiPrefix,
  /** Empty: signing in with a Google account is not offered. */
  googleWebClientId: process.env.EXPO_PUBLIC_GOOGLE_WEB_CLIENT_ID ?? '',
} as const;
