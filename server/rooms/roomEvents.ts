/*
 * Connects a player's socket to the actions on rooms. Each message is checked against its shape,
 * then the room is looked up and the work handed to the function for that action. Most events go
 * through `command`, which admits only members of the room who are not in a timeout. Joining and
 * leaving have listeners of their own, since a newcomer is not yet a member and leaving answers in
 * another form. Refusals go out as a room error, except for leaving, where the acknowledgement
 * carries them.
 */
import { z } from 'zod';
import type { ClientMessages } from '#rules/channel/messages.ts';
import type { RoomClientMessages } from '#rules/channel/rooms.ts';
import { socketEvents } from '#rules/socketEvents.ts';
import { type ChannelFamily, listen } from '../channel/connection.ts';
import { startMatch } from '../matches/start.ts';
import { tellBundle } from '../matches/sync.ts';
import { userOrRefuse } from '../players/account.ts';
import { refuseDuringTimeout } from '../players/restrictions.ts';
import { type Reads, Refusal } from '../refusal.ts';
import type { Room } from '../store/rooms.ts';
import { tellAbsenceNotice } from './absence.ts';
import { changeSettings, changeTeam, kick, setReady, transferOwnership } from './commands.ts';
import { memberDisconnected, memberReconnected } from './connection.ts';
import { joinRoom, roomOrRefuse } from './entry.ts';
import { leaveLobby } from './leave.ts';
import { memberOf } from './members.ts';
import { readRoomHistory } from './roomChat.ts';

const roomShape = z.object({ roomId: z.string() });
/**
 * The `userId` is the member whom the command is aimed at. Who gives the command is taken from the
 * connection, not from the payload.
 */
const memberShape = roomShape.extend({ userId: z.string('userId is required') });

type RoomCommand = Exclude<keyof RoomClientMessages, 'room:join' | 'room:leave'>;

/** The message for the player; server errors have a general one. */
export const reasonOf = ({ message, status }: Refusal) =>
  status === 500 ? 'Realtime room action failed' : message;

export const roomEvents: ChannelFamily = (context, connection) => {
  const { socket, userId } = connection;
  const { now, presence, store } = context;
  const visitor = { socket, userId, joinedAt: now() };
  memberReconnected(context, userId);
  tellAbsenceNotice(context, socket, userId);
  socket.on('disconnect', () => {
    // A player may have several sockets, say two open tabs. Closing one of them changes nothing;
    // he counts as disconnected when none is left.
    if (!presence.isConnected(userId)) memberDisconnected(context, userId);
  });

  function refuse(refusal: Refusal, payload: unknown) {
    // The payload may be the very thing that failed its check, so it is parsed without throwing,
    // and roomId stays undefined when it cannot be read.
    const roomId = roomShape.safeParse(payload).data?.roomId;
    socket.emit(socketEvents.roomError, { roomId, code: refusal.details.code, message: reasonOf(refusal) });
  }

  /** Handles a command of a member for his room. */
  function command<Event extends RoomCommand, Shape extends z.ZodType<{ roomId: string }>>(
    event: Event,
    shape: Shape & Reads<Shape, ClientMessages[Event]>,
    handle: (room: Readonly<Room>, payload: z.output<Shape>) => void,
  ) {
    listen<Event, Shape>(
      connection,
      event,
      shape,
      (payload, acknowledge) => {
        // Looked up anew for each command, so that membership and the handler's own checks go by
        // the room as it is now.
        const room = roomOrRefuse(context, payload.roomId);
        if (!memberOf(room, userId)) {
          throw new Refusal('You are not a member of this room', 403, { code: 'ROOM_MEMBERSHIP_LOST' });
        }
        refuseDuringTimeout(userOrRefuse(store, userId), now());
        handle(room, payload);
        acknowledge(null);
      },
      (refusal, payload, acknowledge) => {
        refuse(refusal, payload);
        // The answer is null after a refusal too. It tells the client that the command has been
        // dealt with, not that it succeeded; the room error tells the rest.
        acknowledge(null);
      },
    );
  }

  listen(
    connection,
    socketEvents.roomJoin,
    roomShape.extend({ existingMemberOnly: z.boolean().optional(), matchId: z.string().optional() }),
    ({ existingMemberOnly, matchId, roomId }) => {
      const room = roomOrRefuse(context, roomId);
      if (!memberOf(room, userId)) {
        // For a client that only wants back into its room: if it has lost its seat meanwhile, it
        // is told so and does not become a new member.
        if (existingMemberOnly) {
          throw new Refusal('You are not a member of this room', 403, { code: 'ROOM_MEMBERSHIP_LOST' });
        }
        joinRoom(context, userOrRefuse(store, userId), roomId);
      }
      // `room` was read before joining and may lack the newcomer, so from here on only the id is
      // passed. Someone who was a member already skips joinRoom and just gets the current state
      // again.
      tellBundle(context, visitor, roomId, matchId);
      // A client that was disconnected does not know what it has missed.
      socket.emit(socketEvents.chatHistory, readRoomHistory(context, roomId));
    },
    refuse,
  );

  // Neither membership nor a timeout is checked here, so a player in a timeout is not held back by
  // this listener. The acknowledgement is handed to leaveLobby, which decides when to send it.
  listen(
    connection,
    socketEvents.roomLeave,
    roomShape.extend({ onlyWaiting: z.boolean().optional() }),
    ({ onlyWaiting = false, roomId }, acknowledge) =>
      leaveLobby(context, roomId, userId, onlyWaiting, () => acknowledge({ ok: true })),
    (refusal, _payload, acknowledge) =>
      acknowledge({ ok: false, message: reasonOf(refusal), code: refusal.details.code }),
  );

  command(socketEvents.roomReady, roomShape, (room) => setReady(context, room, userId, true));
  command(socketEvents.roomUnready, roomShape, (room) => setReady(context, room, userId, false));
  // A client can repeat its request with the same startId: if the room already holds 'a' and 'a'
  // comes again, nothing is started and the answer is the same null. A request without a startId
  // goes to startMatch each time.
  command(
    socketEvents.roomStartGame,
    roomShape.extend({ startId: z.string().min(1).max(64).optional() }),
    (room, { startId }) => {
      // Repeated because the answer was lost with the connection.
      if (startId === undefined || startId !== room.startId) startMatch(context, room, userId, startId);
    },
  );
  command(socketEvents.roomKick, memberShape, (room, target) => kick(context, room, userId, target.userId));
  command(socketEvents.roomTransferOwnership, memberShape, (room, target) =>
    transferOwnership(context, room, userId, target.userId),
  );
  command(socketEvents.roomChangeTeam, memberShape, (room, target) =>
    changeTeam(context, room, userId, target.userId),
  );
  // Settings and name pass as unknown, so that changeSettings checks them and words the refusal.
  command(
    socketEvents.roomUpdateSettings,
    roomShape.extend({ settings: z.unknown().optional(), name: z.unknown().optional() }),
    (room, wish) => changeSettings(context, room, userOrRefuse(store, userId), wish),
  );
};
