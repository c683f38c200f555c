import { useState } from 'react';

import { apiErrorMessage } from '@/client/http/errors';
import { CenteredPage } from '@/kit/CenteredPage';
import { EmptyState } from '@/kit/EmptyState';
import { Tappable } from '@/kit/Tappable';
import { Text } from '@/kit/Text';
import { SPACE } from '@/kit/theme/spacing';
import { useThemeColor } from '@/kit/theme/tokens';
import { useMode } from '@/shell/modeContext';

/** Stands in for online mode until a device can sign in to a server. */
export function OnlineModeScreen() {
  const { resetMode } = useMode();
  const brand = useThemeColor('color-brand');
  const [failure, setFailure] = useState<string>();
  const back = () => {
    resetMode().catch((error: unknown) => setFailure(apiErrorMessage(error)));
  };
  return (
    <CenteredPage>
      <EmptyState title="Signing in is not built yet" subtitle={failure ?? 'Go back and use this device offline.'} />
      <Tappable
        onPress={back}
        style={{
          alignSelf: 'center',
          paddingVertical: SPACE.md,
          paddingHorizontal: SPACE.xxl,
          borderRadius: 8,
          backgroundColor: brand,
        }}
      >
        <Text size={15} weight="bold" color="color-brand-contrast">
          Back
        </Text>
      </Tappable>
    </CenteredPage>
  );
}
