import { useLocalSearchParams } from 'expo-router';

import { roleModuleGate } from '@/client/admin/roles';
import { usePermissionList, useRoleList } from '@/client/admin/useRoles';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { PageSkeleton } from '@/kit/display/PageSkeleton';
import { ErrorState } from '@/kit/ErrorState';
import { FreshRecord } from '@/kit/records/FreshRecord';
import { useShellLayout } from '@/kit/shellLayout';
import { Text } from '@/kit/Text';
import { OnlineScreen } from '@/shell/OnlineScreen';

import { buildModel } from './permissionModel';
import { RoleEditor } from './RoleEditor';

/** What one role may do. */
export function RolePermissionsScreen() {
  const { id } = useLocalSearchParams<{ id: string }>();
  const { tablet } = useShellLayout();
  const user = useTerminalAuth((session) => session.user);
  const roles = useRoleList();
  const permissions = usePermissionList();

  const isOffered = roleModuleGate(user);
  const model = permissions.data && buildModel(permissions.data.filter(({ module }) => isOffered(module)));
  const role = roles.data?.find((each) => each.id === id);
  const query = {
    data: roles.data && model,
    // What was loaded stays, even if a refresh fails. A role may only be missing because the list is old.
    error: role && model ? null : (roles.error ?? permissions.error),
    isFetching: roles.isFetching || permissions.isFetching,
    refetch: () => Promise.all([roles.refetch(), permissions.refetch()]),
  };
  return (
    <OnlineScreen
      title={role?.name ?? 'Permissions'}
      skeleton={<PageSkeleton />}
      right={
        tablet && (
          <Text size={12.5} color="color-text-muted">
            Changes apply to everyone with this role
          </Text>
        )
      }
    >
      <FreshRecord key={id} query={query}>
        {(all) =>
          role ? <RoleEditor role={role} model={all} /> : <ErrorState message="This role no longer exists." />
        }
      </FreshRecord>
    </OnlineScreen>
  );
}
