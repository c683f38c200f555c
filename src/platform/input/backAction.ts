import { BackHandler } from 'react-native';

/** A browser's Escape key is pressed for other reasons too, and would lose what was typed. */
export const hasBackButton = true;

/** Android's back button only calls the latest listener, until that one is removed. */
export function onBackAction(act: () => void): () => void {
  const subscription = BackHandler.addEventListener('hardwareBackPress', () => {
    act();
    return true;
  });
  return () => subscription.remove();
}
