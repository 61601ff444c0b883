import type { Server } from 'socket.io';
import { z } from 'zod';
import type { ServerEvent, ServerMessages } from '#rules/channel/messages.ts';
import type { UserId } from '#rules/records/ids.ts';
import { isStaffRole } from '#rules/sharedRules.ts';
import { socketEvents } from '#rules/socketEvents.ts';
import type { ServerContext } from '../context.ts';
import { requestOrigin } from '../files/origin.ts';
import { timeoutRefusal } from '../players/restrictions.ts';
import { Refusal } from '../refusal.ts';
import { pushMissedMessages } from '../social/missedMessages.ts';
import type { ChannelFamily, ChannelSocket } from './connection.ts';
import { createGuard } from './guard.ts';
import {
  dropConnection,
  prepareMessage,
  type ReadyMessage,
  sendInOrder,
  sendReady,
  translateUploads,
} from './socketInternals.ts';

/** Without a prefix: real-time matches look it up thousands of times a second, which is slow with a new string. */
const userRoom = (userId: UserId) => userId;
const sessionRoom = (sessionId: string) => `session:${sessionId}`;
const companionRoom = (userId: UserId) => `companion:${userId}`;
const staffRoom = 'staff';
const staffCompanionRoom = 'staff-companion';

/** Events that a phone's background message service receives while the app is closed. */
const companionEvents = new Set<ServerEvent>([
  socketEvents.directChatNewMessage,
  socketEvents.staffNewMember,
]);

export function createMessenger(io: Server) {
  /** Past socket.io's own broadcast, which takes longer than a whole move; encodes the message once, if at all. */
  function tell<Event extends ServerEvent>(rooms: string[], event: Event, payload: ServerMessages[Event]) {
    const { adapter, sockets } = io.of('/');
    let message: ReadyMessage | undefined;
    for (const room of rooms) {
      for (const id of adapter.rooms.get(room) ?? []) {
        const socket = sockets.get(id);
        if (!socket) continue;
        message ??= prepareMessage(event, payload);
        sendInOrder(socket.conn, message);
      }
    }
  }

  function tellUsers<Event extends ServerEvent>(
    userIds: UserId[],
    event: Event,
    payload: ServerMessages[Event],
  ) {
    const companions = companionEvents.has(event) ? userIds.map(companionRoom) : [];
    tell([...userIds.map(userRoom), ...companions], event, payload);
  }

  return {
    tellUsers,
    tellUser: <Event extends ServerEvent>(userId: UserId, event: Event, payload: ServerMessages[Event]) =>
      tellUsers([userId], event, payload),
    /**
     * Volatile: sockets that cannot take the message at once never get it, as a newer one follows soon. Upload URLs are
     * not translated.
     */
    stream<Event extends ServerEvent>(userIds: UserId[], event: Event, payload: ServerMessages[Event]) {
      const { adapter, sockets } = io.of('/');
      let message: ReadyMessage | undefined;
      for (const userId of userIds) {
        for (const id of adapter.rooms.get(userRoom(userId)) ?? []) {
          const conn = sockets.get(id)?.conn;
          if (!conn) continue;
          message ??= prepareMessage(event, payload);
          sendReady(conn, message);
        }
      }
    },
    tellStaff<Event extends ServerEvent>(event: Event, payload: ServerMessages[Event]) {
      // Direct messages to the support account go to no staff phone.
      const isForCompanion = event === socketEvents.staffNewMember;
      tell([staffRoom, ...(isForCompanion ? [staffCompanionRoom] : [])], event, payload);
    },
    /**
     * Closes the transport only: after a regular disconnect the client would never reconnect; after a lost transport it
     * reconnects and receives the reason of the refusal.
     */
    closeConnections(sessionId: string) {
      for (const id of io.of('/').adapter.rooms.get(sessionRoom(sessionId)) ?? []) {
        io.of('/').sockets.get(id)?.conn.close();
      }
    },
  };
}

function originOf({ handshake: { headers, secure } }: ChannelSocket): string {
  return requestOrigin({ headers, host: headers.host ?? '', protocol: secure ? 'https' : 'http' });
}

const handshake = z.object({ token: z.string(), proof: z.string() });

/** Authenticates sockets and registers the event families for each. */
export function openChannel(context: ServerContext, families: ChannelFamily[]) {
  const { io, now, presence, sessions, store } = context;
  const roomOf = ({ data: { session, user } }: ChannelSocket) =>
    session.kind === 'companion' ? companionRoom(user.id) : userRoom(user.id);
  const guard = createGuard(now, (socket) => {
    const { adapter, sockets } = io.of('/');
    return [...(adapter.rooms.get(roomOf(socket)) ?? [])].flatMap((id) => sockets.get(id) ?? []);
  });
  io.engine.on('connection', guard.watch);

  io.use(async (socket, next) => {
    try {
      originOf(socket);
      const credentials = handshake.safeParse(socket.handshake.auth).data;
      const userId = sessions.ownerOf(credentials?.token);
      // The client tries again after a while, as without a network.
      if (userId && !guard.mayArrive(userId)) {
        dropConnection(socket.conn);
        return next();
      }
      socket.data = sessions.identityOf(await sessions.prove(credentials?.token, credentials?.proof));
      next();
    } catch (error) {
      // The client gives up after a `Refusal`; after a server error it shall reconnect.
      if (error instanceof Refusal) return next(new Error(error.details.code ?? error.message));
      console.error('[channel] handshake failed', error);
      // Not `close`: socket.io forgets the socket in `next` when its connection is gone.
      dropConnection(socket.conn);
      next();
    }
  });

  io.on('connection', (socket) => {
    const { session, user } = socket.data;
    void socket.join(sessionRoom(session.id));
    if (store.sessions.get(session.id)?.ended !== null) return socket.conn.close();
    translateUploads(socket, originOf(socket));
    void socket.join(roomOf(socket));
    guard.welcome(socket);
    const isStaff = isStaffRole(user.role) && !timeoutRefusal(user, now());
    if (session.kind === 'companion') {
      if (isStaff) void socket.join(staffCompanionRoom);
      return;
    }
    if (isStaff) void socket.join(staffRoom);
    presence.connect(user.id);
    let heardAt = now();
    socket.conn.on('packet', () => {
      heardAt = now();
    });
    socket.on('disconnect', () => {
      presence.disconnect(user.id);
      if (!presence.isConnected(user.id)) pushMissedMessages(context, user.id, heardAt);
    });
    for (const family of families) family(context, { socket, userId: user.id });
  });
}
