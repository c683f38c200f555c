import { useQuery } from '@tanstack/react-query';

import { USERSK } from '@/client/cache/queryKeys';
import { useListQuery } from '@/client/cache/useListQuery';
import { useDecision, useWrite, useAddition } from '@/client/cache/useWrite';

import { createRole, deleteRole, fetchPermissions, fetchRoles, saveRolePermissions } from './roles';

export function useRoleList() {
  return useListQuery({ queryKey: USERSK.roleList, queryFn: fetchRoles });
}

export function usePermissionList() {
  return useQuery({ queryKey: USERSK.permissions, queryFn: fetchPermissions, staleTime: 300_000 });
}

export function useCreateRole() {
  return useAddition('role', createRole, [USERSK.roles], 'Role created');
}

export function useSaveRolePermissions() {
  return useWrite(saveRolePermissions, [USERSK.roleList, USERSK.users], 'Permissions updated');
}

export function useDeleteRole() {
  return useDecision(deleteRole, [USERSK.roles], 'Role deleted');
}
