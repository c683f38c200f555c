import { BackHandler } from 'react-native';

/** Android's back button goes to the latest listener alone, until that one is removed. */
export function onBackAction(act: () => void): () => void {
  const subscription = BackHandler.addEventListener('hardwareBackPress', () => {
    act();
    return true;
  });
  return () => subscription.remove();
}
