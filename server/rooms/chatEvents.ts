/*
 * Registers the chat commands of a room on one connection: history, send, edit and delete. Each
 * passes through `command`, which checks the payload and the membership, runs the handler and
 * acknowledges. Edits and deletions are announced to the members, while history and refusals go to
 * the asking socket alone. Handlers refuse by throwing, so their checks stand before any change to
 * the store.
 */
import { z } from 'zod';
import type { ClientMessages } from '#rules/channel/messages.ts';
import type { RoomChatClientMessages } from '#rules/channel/roomChat.ts';
import { socketEvents } from '#rules/socketEvents.ts';
import { answerInRoom } from '../bots/chatReplies.ts';
import { type ChannelFamily, listen } from '../channel/connection.ts';
import { userOrRefuse } from '../players/account.ts';
import { refuseDuringChatBan, refuseDuringTimeout } from '../players/restrictions.ts';
import { type Reads, Refusal } from '../refusal.ts';
import { eraseRoomMessages } from '../social/eraseMessages.ts';
import { readCursor } from '../social/messagePages.ts';
import { readMessageText } from '../social/messageText.ts';
import type { Room } from '../store/rooms.ts';
import { memberOf } from './members.ts';
import { historyPageSize, postRoomMessage, readRoomHistory } from './roomChat.ts';
import { reasonOf } from './roomEvents.ts';
import { tellMembers } from './tell.ts';

const roomShape = z.object({ roomId: z.string() });
/**
 * `message` stays unknown here because `readMessageText` checks it and gives the more exact
 * refusal, such as for a number instead of a text. A client may choose `messageId` itself, which
 * lets it send the same message again without doubling it.
 */
const textShape = roomShape.extend({
  message: z.unknown(),
  messageId: z
    .string()
    .regex(/^[\w-]{16,64}$/)
    .optional(),
});
const messageShape = roomShape.extend({ messageId: z.string('Message not found') });
/**
 * A missing or bad `limit` falls back to the default page size, so 500 does not fail. A `before`
 * that is not a string is refused.
 */
const pageShape = roomShape.extend({
  limit: z.number().int().min(1).max(100).catch(historyPageSize),
  before: z.string('Invalid before cursor').optional(),
});

/** Text chat of a room. */
export const chatEvents: ChannelFamily = (context, connection) => {
  const { now, store } = context;
  const { socket, userId } = connection;

  /** Handles a command of a room's member; `purpose` completes the refusal for everybody else. */
  function command<Event extends keyof RoomChatClientMessages, Shape extends z.ZodType<{ roomId: string }>>(
    event: Event,
    purpose: string,
    shape: Shape & Reads<Shape, ClientMessages[Event]>,
    handle: (room: Readonly<Room>, payload: z.output<Shape>) => void | Promise<void>,
  ) {
    listen<Event, Shape>(
      connection,
      event,
      shape,
      async (payload, acknowledge) => {
        // The membership counts, not the joined page: after a reconnect buffered messages arrive before "room:join".
        const room = store.rooms.get(payload.roomId);
        if (!room || !memberOf(room, userId)) {
          throw new Refusal(`You must be a room member to ${purpose}`, 403);
        }
        // Awaited so that the acknowledgement follows the finished work, and a rejected promise
        // still reaches the refusal handler below.
        await handle(room, payload);
        acknowledge(null);
      },
      (refusal, _payload, acknowledge) => {
        // A refusal is acknowledged too, so that a client waiting for the answer goes on; the
        // reason travels in the separate error event.
        acknowledge(null);
        socket.emit(socketEvents.chatError, { message: reasonOf(refusal) });
      },
    );
  }

  // Reads the user anew for each command, so a ban or timeout set during the connection applies to
  // the next message. Only sending and editing call it: a banned member can still read the history
  // and delete his own messages.
  function writerOrRefuse() {
    const user = userOrRefuse(store, userId);
    refuseDuringTimeout(user, now());
    refuseDuringChatBan(user, now());
    return user;
  }

  // A message that is missing, of another room or by another author gets the same refusal, which
  // does not reveal that it exists.
  function ownMessage(room: Readonly<Room>, messageId: string) {
    const message = store.roomMessages.get(messageId);
    if (message?.roomId !== room.id || message.userUuid !== userId) {
      throw new Refusal('Message not found', 404);
    }
    return message;
  }

  /** Reads a text in which the user may answer another message of the room. */
  const readText = ({ id: roomId }: Readonly<Room>, text: unknown) =>
    readMessageText(text, (id) => {
      // The quote is taken from the store, not from what the sender claims. An id from another
      // room yields undefined, so its text does not leak into this one.
      const answered = store.roomMessages.get(id);
      return answered?.roomId === roomId ? answered.message : undefined;
    });

  command(socketEvents.chatHistoryRequest, 'view chat history', pageShape, (room, page) => {
    const history = readRoomHistory(context, room.id, page.limit, readCursor(page.before));
    socket.emit(socketEvents.chatHistory, history);
  });

  command(socketEvents.chatSend, 'chat', textShape, (room, { message, messageId }) => {
    const author = writerOrRefuse();
    const text = readText(room, message);
    // Repeated because the answer was lost with the connection.
    if (messageId && store.roomMessages.get(messageId)) return;
    const posted = postRoomMessage(context, room, author, text, messageId);
    // Reached only for a new message, so a repeated one draws no second answer. Bots get none
    // either, which keeps them from answering each other without end.
    if (!author.bot && !author.botBanned) answerInRoom(context, posted);
  });

  command(
    socketEvents.chatEdit,
    'edit chat',
    messageShape.extend({ message: z.unknown() }),
    (room, { message, messageId }) => {
      writerOrRefuse();
      const old = ownMessage(room, messageId);
      const text = readText(room, message);
      // Compared after `readText`, so an edit that differs only in what it normalizes, such as
      // outer spaces, is neither stored nor announced.
      if (text === old.message) return;
      const edited = store.roomMessages.put({ ...old, message: text });
      tellMembers(context, room, socketEvents.chatMessageUpdated, edited);
    },
  );

  command(socketEvents.chatDelete, 'delete chat', messageShape, async (room, { messageId }) => {
    // A client that has lost the answer asks again.
    if (!store.roomMessages.get(messageId)) {
      // Only the asker is told, as this command changed nothing for the others.
      socket.emit(socketEvents.chatMessageDeleted, { roomId: room.id, id: messageId });
      return;
    }
    const message = ownMessage(room, messageId);
    const erasing = eraseRoomMessages(context, [message]);
    // Members are told without waiting for the erasing to finish; the acknowledgement does wait
    // for it.
    tellMembers(context, room, socketEvents.chatMessageDeleted, { roomId: room.id, id: message.id });
    await erasing;
  });
};
