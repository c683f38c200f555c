import { addNetworkStateListener, getNetworkStateAsync, type NetworkState } from 'expo-network';

/** Tells now and after each change whether the internet can be reached. Wi-Fi alone doesn't count. */
export function watchNetwork(report: (isReachable: boolean) => void): () => void {
  const tell = ({ isInternetReachable }: NetworkState) => report(isInternetReachable === true);
  getNetworkStateAsync().then(tell, () => {});
  const subscription = addNetworkStateListener(tell);
  return () => subscription.remove();
}
