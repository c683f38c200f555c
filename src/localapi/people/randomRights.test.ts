import { expect, test } from 'vitest';

import { LOCAL_CATALOG } from '@/rules/permissions';
import { dice } from '@/testing/dice';
import { openShop, type Shop } from '@/testing/shop';
import { addStaff } from '@/testing/staff';

const ADMIN = ['users.read', 'users.manage', 'roles.create', 'roles.update', 'roles.delete'];
const RIGHTS = [...ADMIN, 'settings.manage', 'reports.read', 'pos.price.override'];

test.each([1, 2, 3])(
  'whatever random requests helpers send, nobody gains a right that the sender lacks (%i)',
  async (seed) => {
    const roll = dice(seed);
    const pick = <T>(list: readonly [T, ...T[]]): T => list[roll(list.length)] ?? list[0];
    const some = (list: readonly string[]) => list.filter(() => roll(3) > 0);
    const shop = await openShop();
    const { data: me } = await shop.api.get<{ user: { id: string } }>('/auth/me');
    for (const name of ['Ana', 'Ben', 'Cora', 'Dan', 'Eva']) await addStaff(shop.db, name, some(RIGHTS));
    await addStaff(shop.db, 'Manny', 'role_manager');

    let changes = 0;
    let before = await readPeople(shop);
    for (let turn = 0; turn < 250; turn += 1) {
      const people = [...before.values()] as [Person, ...Person[]];
      const caller = pick(people);
      if (caller.id === me.user.id) continue;
      const { id: user } = pick(people);
      const { role_id: role } = pick(people);
      const permission_ids = some(pick([RIGHTS, ADMIN, ['*'], caller.rights, LOCAL_CATALOG]));
      const [method, url, data] = pick<[string, string, object]>([
        ['post', '/users/invite', { name: `Helper ${turn}`, role_id: role, pin: '2222' }],
        ['put', `/users/${user}`, { name: `Friend ${turn}`, role_id: role, is_active: pick([true, false]) }],
        ['patch', `/users/${user}/deactivate`, {}],
        ['patch', `/users/${user}/reactivate`, {}],
        ['patch', `/users/${user}/pos-pin`, { pin: '7777', pin_confirmation: '7777' }],
        ['post', '/admin/roles', { name: `Role ${turn}`, permission_ids }],
        ['put', `/admin/roles/${role}/permissions`, { permission_ids }],
        ['delete', `/admin/roles/${role}`, {}],
      ]);
      shop.as(caller);
      const reply = await shop.api.request<unknown>({ method, url, data, validateStatus: () => true });
      const asked = `${caller.rights.join()} asks to ${method} ${url} ${JSON.stringify(data)}`;
      expect(reply.status, asked).toBeLessThan(500);
      expect(JSON.stringify(reply.data)).not.toMatch(/salt|hash/);
      if (reply.status < 300) changes += 1;

      const after = await readPeople(shop);
      expect(after.get(me.user.id), asked).toEqual(before.get(me.user.id));
      for (const [id, now] of after) {
        const then = before.get(id);
        const touched = JSON.stringify(then) === JSON.stringify(now) ? [] : [...(then?.rights ?? []), ...now.rights];
        const reach = id === caller.id ? (then?.rights ?? []) : caller.rights;
        expect(
          touched.filter((right) => !reach.includes(right)),
          asked,
        ).toEqual([]);
      }
      before = after;
    }
    expect(changes).toBeGreaterThan(10);
    await shop.close();
  },
);

interface Person {
  id: string;
  role_id: string;
  name: string;
  is_active: number;
  secret_hash: string;
  rights: string[];
}

async function readPeople({ db }: Shop): Promise<Map<string, Person>> {
  const people = await db.all<Omit<Person, 'rights'> & { rights: string }>(
    `SELECT id, role_id, name, is_active, secret_hash,
      (SELECT json_group_array(permission) FROM role_permissions WHERE role_id = users.role_id) AS rights
    FROM users`,
  );
  return new Map(people.map((person) => [person.id, { ...person, rights: JSON.parse(person.rights) }]));
}
