import type { ServerContext } from '../context.ts';

const lookEveryMs = 1000;

/** Applies the roles that `npm run make-admin` has granted, also while the server runs. */
export function takeAdminGrants({ alarms, sessions, store }: ServerContext) {
  function take() {
    for (const { id } of [...store.adminGrants.all()]) {
      const user = store.users.first('phone', id);
      store.change(() => {
        if (user) store.users.put({ ...user, role: 'admin' });
        store.adminGrants.delete(id);
      });
      if (user) sessions.reconnect(user.id);
    }
  }

  take();
  alarms.repeat('admin grants', lookEveryMs, () => {
    if (store.hasForeignWrites()) store.adminGrants.readAgain();
    take();
  });
}
