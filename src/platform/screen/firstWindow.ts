/** The window as the app finds it, so that the first screen needn't wait for its measures. */
export { initialWindowMetrics as firstWindow } from 'react-native-safe-area-context';
