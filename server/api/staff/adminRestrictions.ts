/*
 * Puts players in a timeout or a chat ban, shows it and lifts it. Both kinds share the same three
 * routes, registered in a loop over the two scopes. A timeout goes further than a chat ban: the
 * player leaves his room, and an observer's sockets are renewed.
 */
import { z } from 'zod';
import { userOrRefuse } from '../../players/account.ts';
import { lift, restrict, restrictionStatus, timeoutRefusal } from '../../players/restrictions.ts';
import { leaveRoom } from '../../rooms/leave.ts';
import { refuseUnlessAbove } from '../../staff/rights.ts';
import type { User } from '../../store/accounts.ts';
import type { RouteFamily } from '../api.ts';

/**
 * Checks just type and length. Whether date and time make a valid moment is left to `restrict`.
 */
const restriction = z.object({
  untilDate: z.string('Date/time is invalid').max(32),
  untilTime: z.string('Time must be in HH:mm format').max(32),
  reason: z.string().max(500).optional(),
});

export const adminRestrictions: RouteFamily = (api, context) => {
  const { now, sessions, store } = context;

  /** An observer in a timeout has no staff rights: his sockets reconnect without the messages for staff. */
  function renewRights(target: Readonly<User>) {
    if (target.role !== 'observer') return;
    // The user is read anew, because `target` was fetched before the restriction changed. After a
    // lift there is no timeout left, so his bots go on and just the sockets reconnect.
    if (timeoutRefusal(userOrRefuse(store, target.id), now())) sessions.endBots(target.id);
    sessions.reconnect(target.id);
  }

  for (const scope of ['timeout', 'chat-ban'] as const) {
    const path = `/admin/users/:userId/${scope}` as const;
    api.staff('GET', path, ({ param }) =>
      restrictionStatus(userOrRefuse(store, param('userId')), scope, now()),
    );
    api.staff('POST', path, ({ body, param, user }) => {
      const target = userOrRefuse(store, param('userId'));
      refuseUnlessAbove(user, target);
      // Must come before leaving the room: a refused date throws here, and the player then stays
      // where he is.
      const answer = restrict(context, target, scope, body(restriction));
      const room = scope === 'timeout' ? store.rooms.first('member', target.id) : undefined;
      if (room) leaveRoom(context, room, target.id);
      if (scope === 'timeout') renewRights(target);
      return answer;
    });
    api.staff('DELETE', path, ({ param, user }) => {
      const target = userOrRefuse(store, param('userId'));
      refuseUnlessAbove(user, target);
      lift(context, target, scope);
      if (scope === 'timeout') renewRights(target);
      return {};
    });
  }
};
