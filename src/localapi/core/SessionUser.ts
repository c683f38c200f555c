/** A person who may unlock the device. */
export interface LocalUser {
  id: string;
  name: string;
  roleId: string;
  roleName: string;
  isActive: boolean;
  secretMethod: 'pin' | 'password';
}

/** The unlocked user with the permission names of the role; an owner's only one is "*". */
export interface SessionUser extends LocalUser {
  permissions: string[];
}
