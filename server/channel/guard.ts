import type { UserId } from '#rules/records/ids.ts';
import { socketEvents } from '#rules/socketEvents.ts';
import { createAllowance } from '../allowance.ts';
import type { ChannelSocket } from './connection.ts';
import { allowances, type Effort, eventLimits } from './eventLimits.ts';
import { dropConnection, filterMessages, limitBacklog } from './socketInternals.ts';

type Connection = ChannelSocket['conn'];

/** Messages beyond an allowance that a user may send before all his sockets are closed. */
const patience = { burst: 1000, perSecond: 10 };
/** Connections of one user, over all his sockets. A page that finds no network tries again every few seconds. */
const arrivals = { burst: 60, perSecond: 1 };
/** How often a user is told that he sends too much. */
const warnings = { burst: 1, perSecond: 0.5 };
/** More pages than anybody has open; the oldest is closed for the next. */
const socketsEach = 12;
/** Messages before the handshake is accepted. */
const strangersMessages = 5;
const longestHandshake = 4000;
/** Connections without a handshake, of all users; the oldest gives way. An honest one takes part of a second. */
const mostStrangers = 2000;
/** Characters that may wait for one socket; a phone that comes out of a tunnel finds far less. */
const longestBacklog = 4_000_000;
/** A longer message counts as several. */
const messageSize = 4000;

const tooLong = 'پیام بیش از حد بزرگ است.';
const tooFast = 'تعداد درخواست‌ها بیش از حد مجاز است.';
/** Nobody waits for an answer to the messages of a stream. */
const tooMany: Partial<Record<Effort, string>> = {
  change: tooFast,
  question: tooFast,
  chat: 'کمی آهسته‌تر پیام بفرستید.',
  move: tooFast,
};

/** 2["event",payload]: with an acknowledgement's number before the bracket, or as 51-["event",payload] with one buffer. */
const envelope = /^(2|51-)\d{0,9}\["([a-z:-]{1,40})"/;

interface Visitor {
  /** Null until the handshake is accepted. */
  socket: ChannelSocket | null;
  /** Number of messages before that. */
  messages: number;
  /** What happens to the buffer that has to follow the last message; null when none has to. */
  buffer: 'read' | 'skip' | null;
}

const isLimited = (event: string): event is keyof typeof eventLimits => Object.hasOwn(eventLimits, event);

/**
 * Stands before socket.io and decodes nothing: it only looks at the name and the length of a message. Whoever sends more
 * than his allowance is told so and loses the rest; if he goes on, all his sockets are closed. `siblingsOf` returns a
 * user's open sockets, oldest first.
 */
export function createGuard(now: () => number, siblingsOf: (socket: ChannelSocket) => ChannelSocket[]) {
  const visitors = new WeakMap<Connection, Visitor>();
  const strangers = new Set<Connection>();
  const spent = {
    change: createAllowance(allowances.change, now),
    question: createAllowance(allowances.question, now),
    chat: createAllowance(allowances.chat, now),
    move: createAllowance(allowances.move, now),
    signal: createAllowance(allowances.signal, now),
    frame: createAllowance(allowances.frame, now),
    stream: createAllowance(allowances.stream, now),
  };
  const signalCharacters = createAllowance(allowances.signalCharacters, now);
  const excess = createAllowance(patience, now);
  const warned = createAllowance(warnings, now);
  const arrived = createAllowance(arrivals, now);

  function refuse(socket: ChannelSocket, effort: Effort, message?: string) {
    const userId = socket.data.user.id;
    if (!excess.spend(userId)) {
      for (const { conn } of siblingsOf(socket)) dropConnection(conn);
    } else if (message && warned.spend(userId)) {
      socket.emit(effort === 'chat' ? socketEvents.chatError : socketEvents.roomError, { message });
    }
    return false;
  }

  /** Whether socket.io may read the message. */
  function admit(visitor: Visitor, conn: Connection, data: unknown): boolean {
    const { buffer, socket } = visitor;
    visitor.buffer = null;
    const drop = () => {
      dropConnection(conn);
      return false;
    };
    if (!socket) {
      visitor.messages += 1;
      const isHandshake =
        typeof data === 'string' && data.startsWith('0{') && data.length <= longestHandshake;
      return (isHandshake && visitor.messages <= strangersMessages) || drop();
    }
    if (typeof data !== 'string') return buffer ? buffer === 'read' : drop();
    // The client leaves.
    if (data === '1') return true;
    const [, kind, event = ''] = envelope.exec(data) ?? [];
    if (!kind || buffer) return drop();
    if (kind !== '2') visitor.buffer = 'skip';
    if (!isLimited(event)) return refuse(socket, 'stream');
    const { effort, longest } = eventLimits[event];
    if (data.length > longest) return refuse(socket, effort, tooLong);
    const userId = socket.data.user.id;
    const units = Math.ceil(data.length / messageSize);
    const isWithin =
      spent[effort].spend(userId, units) &&
      (effort !== 'signal' || signalCharacters.spend(userId, data.length));
    if (!isWithin) return refuse(socket, effort, tooMany[effort]);
    if (kind !== '2') visitor.buffer = 'read';
    return true;
  }

  function countHeartbeat(visitor: Visitor, conn: Connection) {
    const { socket } = visitor;
    if (socket && !spent.stream.spend(socket.data.user.id)) refuse(socket, 'stream');
    if (socket) return;
    visitor.messages += 1;
    if (visitor.messages > strangersMessages) dropConnection(conn);
  }

  return {
    /** For every connection, before its handshake. */
    watch(conn: Connection) {
      const visitor: Visitor = { socket: null, messages: 0, buffer: null };
      visitors.set(conn, visitor);
      strangers.add(conn);
      conn.on('close', () => strangers.delete(conn));
      const [oldest] = strangers;
      if (oldest && strangers.size > mostStrangers) dropConnection(oldest);
      const count = () => countHeartbeat(visitor, conn);
      filterMessages(conn, (data) => admit(visitor, conn, data), count);
      limitBacklog(conn, longestBacklog);
    },
    /** Whether this user may connect once more just now. */
    mayArrive: (userId: UserId) => arrived.spend(userId),
    /** The handshake is accepted. */
    welcome(socket: ChannelSocket) {
      strangers.delete(socket.conn);
      const visitor = visitors.get(socket.conn);
      if (visitor) visitor.socket = socket;
      // A regular disconnect: the client does not come back by itself, else two pages would take turns for ever.
      for (const old of siblingsOf(socket).slice(0, -socketsEach)) old.disconnect(true);
    },
  };
}
