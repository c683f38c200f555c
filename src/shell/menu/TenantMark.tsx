import { userHasPermission } from '@/client/session/access';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { useTenant } from '@/client/settings/useTenant';
import { InitialsBadge } from '@/kit/display/InitialsBadge';
import { StoredPicture } from '@/kit/display/StoredPicture';

interface TenantMarkProps {
  name: string;
  size: number;
  radius: number;
}

/** The shop's logo, or its initials. */
export function TenantMark(props: TenantMarkProps) {
  const maySeeProfile = useTerminalAuth(({ user }) => userHasPermission(user, 'settings.manage'));
  return maySeeProfile ? <LogoMark {...props} /> : <InitialsBadge {...props} solid />;
}

function LogoMark(props: TenantMarkProps) {
  const logo = useTenant().data?.logoUrl;
  const letters = <InitialsBadge {...props} solid />;
  return logo ? <StoredPicture address={logo} size={props.size} radius={props.radius} fallback={letters} /> : letters;
}
