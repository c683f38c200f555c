import { Stack } from 'expo-router';

import { useThemeColors } from '@/kit/theme/palette';

export function AppStack() {
  const { surface, text, canvas } = useThemeColors();
  return (
    <Stack
      screenOptions={{
        headerShown: false,
        headerStyle: { backgroundColor: surface },
        headerTintColor: text,
        headerShadowVisible: false,
        contentStyle: { backgroundColor: canvas },
      }}
    >
      <Stack.Screen name="index" />
      <Stack.Screen name="online" />
    </Stack>
  );
}
