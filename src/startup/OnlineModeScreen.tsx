import { useState } from 'react';

import { apiErrorMessage } from '@/client/http/errors';
import { CenteredPage } from '@/kit/CenteredPage';
import { Button } from '@/kit/controls/Button';
import { EmptyState } from '@/kit/EmptyState';
import { useMode } from '@/shell/modeContext';

/** Stands in for online mode until a device can sign in to a server. */
export function OnlineModeScreen() {
  const { resetMode } = useMode();
  const [failure, setFailure] = useState<string>();
  const back = () => {
    resetMode().catch((error: unknown) => setFailure(apiErrorMessage(error)));
  };
  return (
    <CenteredPage>
      <EmptyState title="Signing in is not built yet" subtitle={failure ?? 'Go back and use this device offline.'} />
      <Button label="Back" onPress={back} style={{ alignSelf: 'center' }} />
    </CenteredPage>
  );
}
