import { useState } from 'react';
import { Image } from 'react-native';

import { userHasPermission } from '@/client/session/access';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { useTenant } from '@/client/settings/useTenant';
import { InitialsBadge } from '@/kit/display/InitialsBadge';
import { useThemeColor } from '@/kit/theme/tokens';

interface TenantMarkProps {
  name: string;
  size: number;
  radius: number;
}

/** The shop's logo, or its letters. */
export function TenantMark(props: TenantMarkProps) {
  const maySeeProfile = useTerminalAuth(({ user }) => userHasPermission(user, 'settings.manage'));
  return maySeeProfile ? <LogoMark {...props} /> : <InitialsBadge {...props} solid />;
}

function LogoMark(props: TenantMarkProps) {
  const { data } = useTenant();
  const surface = useThemeColor('color-surface');
  const [broken, setBroken] = useState<string | null>(null);
  const logo = data?.logoUrl;
  if (!logo || logo === broken) return <InitialsBadge {...props} solid />;

  const { size, radius } = props;
  return (
    <Image
      source={{ uri: logo }}
      resizeMode="contain"
      onError={() => setBroken(logo)}
      style={{ width: size, height: size, borderRadius: radius, backgroundColor: surface }}
    />
  );
}
