/** A person who may unlock the device. */
export interface LocalUser {
  id: string;
  name: string;
  roleId: string;
  roleName: string;
  isActive: boolean;
  secretMethod: 'pin' | 'password';
}

/** The unlocked user with the permissions of the role. An owner's only permission is "*". */
export interface SessionUser extends LocalUser {
  permissions: string[];
}
