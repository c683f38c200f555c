import { useNavigation } from 'expo-router';

/**
 * For answers that may come late. While its page is in sight, the function does what it is given. Later it only takes
 * this page away below the one that somebody has opened since.
 */
export function useOwnPage(): (leave: () => void) => void {
  const navigation = useNavigation();
  return (leave) => {
    if (navigation.isFocused()) leave();
    else navigation.dispatch(({ key }) => ({ type: 'POP', payload: { count: 1 }, target: key }));
  };
}
