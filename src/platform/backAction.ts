import { BackHandler } from 'react-native';

/** Android's back button only calls the latest listener, until that one is removed. */
export function onBackAction(act: () => void): () => void {
  const subscription = BackHandler.addEventListener('hardwareBackPress', () => {
    act();
    return true;
  });
  return () => subscription.remove();
}
