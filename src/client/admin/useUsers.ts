import { USERSK } from '@/client/cache/queryKeys';
import { useListQuery } from '@/client/cache/useListQuery';
import { useDecision, useWrite, useAddition } from '@/client/cache/useWrite';

import { cancelInvitation, fetchInvitations, inviteUser, resendInvitation } from './invitations';
import { clearPosPin, createUser, fetchUsers, saveUser, setPosPin, toggleUser } from './users';

export function useUserList(search: string, page: number) {
  return useListQuery({
    queryKey: USERSK.list(search, page),
    queryFn: () => fetchUsers(search, page),
  });
}

export function useInvitationList(page: number, enabled: boolean) {
  return useListQuery({
    enabled,
    queryKey: USERSK.invitations(page),
    queryFn: () => fetchInvitations(page),
  });
}

/** Roles show how many people have them. */
const CHANGED = [USERSK.users, USERSK.roles];

export function useCreateUser() {
  return useWrite(createUser, CHANGED, 'User created');
}

export function useUpdateUser() {
  return useWrite(saveUser, CHANGED, 'User updated');
}

export function useToggleUser() {
  return useDecision(toggleUser, CHANGED, (_, { active }) => (active ? 'User reactivated' : 'User deactivated'));
}

export function useSetPosPin() {
  return useWrite(setPosPin, CHANGED, 'POS PIN saved');
}

export function useClearPosPin() {
  return useDecision(clearPosPin, CHANGED, 'POS PIN removed');
}

export function useInviteUser() {
  return useAddition('invitation', inviteUser, CHANGED, 'Invitation sent');
}

export function useResendInvitation() {
  return useDecision(resendInvitation, CHANGED, 'Invitation resent');
}

export function useCancelInvitation() {
  return useDecision(cancelInvitation, CHANGED, 'Invitation cancelled');
}
