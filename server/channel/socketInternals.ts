/**
 * Everything that goes past socket.io's own layers or replaces them. It relies on how socket.io, engine.io,
 * socket.io-adapter and ws work inside, so `package.json` fixes their exact versions.
 */
import type { Socket } from 'socket.io';
import type { ClientEvent, ServerEvent, ServerMessages } from '#rules/channel/messages.ts';
import { namesUploads, showUploads, storeUploads } from '../files/origin.ts';
import type { ChannelSocket } from './connection.ts';

type Connection = ChannelSocket['conn'];

/** An event as socket.io sends it, encoded once for any number of sockets. */
export interface ReadyMessage {
  text: string;
  /** The same as a WebSocket frame. */
  frame: Buffer;
}

/** One unmasked WebSocket text frame. A single buffer, so that sending it is a single write. */
function frameOf(text: string): Buffer {
  const length = Buffer.byteLength(text);
  const headerLength = length < 126 ? 2 : length < 65_536 ? 4 : 10;
  const frame = Buffer.allocUnsafe(headerLength + length);
  frame[0] = 0x81;
  if (headerLength === 2) frame[1] = length;
  else if (headerLength === 4) {
    frame[1] = 126;
    frame.writeUInt16BE(length, 2);
  } else {
    frame[1] = 127;
    frame.writeBigUInt64BE(BigInt(length), 2);
  }
  frame.write(text, headerLength);
  return frame;
}

export function prepareMessage<Event extends ServerEvent>(
  event: Event,
  payload: ServerMessages[Event],
): ReadyMessage {
  // "2" is socket.io's event packet, "4" engine.io's message.
  const text = `2${JSON.stringify([event, payload])}`;
  return { text, frame: frameOf(`4${text}`) };
}

/** After an upgrade from polling, `request` is still the first one, on another connection. */
const hasOwnLine = ({ transport, upgraded }: Connection) => transport.name === 'websocket' && !upgraded;

/**
 * Writes the frame straight to the TCP connection, past the layers of socket.io, which cost more than the write itself.
 * That is safe because they write only whole frames themselves, and keeps the order because nothing waits there. False
 * when something does.
 */
function writeFrame({ request: { socket }, transport }: Connection, frame: Buffer): boolean {
  const isFree = transport.writable && socket.writable && socket.writableLength === 0;
  if (isFree) socket.write(frame);
  return isFree;
}

/** Drops the message when the socket cannot take it at once. */
export function sendReady(conn: Connection, { frame, text }: ReadyMessage) {
  if (conn.readyState !== 'open' || !conn.transport.writable) return;
  if (hasOwnLine(conn)) writeFrame(conn, frame);
  else conn.write(text);
}

/** Sends the message after all earlier ones, with upload URLs as this client uses them. */
export function sendInOrder(conn: Connection, { frame, text }: ReadyMessage) {
  if (conn.readyState !== 'open') return;
  const isDirect = hasOwnLine(conn) && !namesUploads(text);
  if (!isDirect || !writeFrame(conn, frame)) conn.write(text);
}

interface WebSocketLine {
  terminate(): void;
  on(event: 'ping', listener: () => void): void;
}

const isWebSocket = (line: unknown): line is WebSocketLine =>
  typeof line === 'object' && line !== null && 'terminate' in line;

function webSocketOf({ transport }: Connection): WebSocketLine | null {
  const line = 'socket' in transport ? transport.socket : null;
  return isWebSocket(line) ? line : null;
}

/** Ends a connection with all that waits for it. A regular close would first wait for the other end. */
export function dropConnection(conn: Connection) {
  const line = webSocketOf(conn);
  conn.close(true);
  line?.terminate();
}

/** How long the other end may take to confirm a regular close. Whatever it sends meanwhile costs time. */
const farewellMs = 1000;

/** Reads a message before socket.io does; false leaves it to socket.io. */
type EarlyReader = (data: unknown) => boolean;
const earlyReaders = new WeakMap<Connection, EarlyReader>();

/**
 * Only messages for which `admits` returns true are decoded. `countHeartbeat` is called for everything else that the
 * other end may send, which is answered below socket.io.
 */
export function filterMessages(
  conn: Connection,
  admits: (data: unknown) => boolean,
  countHeartbeat: () => void,
) {
  const readers = conn.listeners('data');
  conn.removeAllListeners('data');
  conn.on('data', (data: unknown) => {
    if (!admits(data) || earlyReaders.get(conn)?.(data)) return;
    for (const read of readers) read.call(conn, data);
  });
  conn.on('packet', ({ type }: { type: string }) => {
    if (type !== 'message') countHeartbeat();
  });
  const countPings = () => webSocketOf(conn)?.on('ping', countHeartbeat);
  countPings();
  conn.on('upgrade', countPings);
  conn.on('close', () => {
    const line = webSocketOf(conn);
    if (line) setTimeout(() => line.terminate(), farewellMs).unref();
  });
}

const backlogs = new WeakMap<Connection, number>();

/** Characters that wait because the other end does not read as fast as they come. */
export const backlogOf = (conn: Connection) => backlogs.get(conn) ?? 0;

/** Drops the connection when its backlog is longer than that. */
export function limitBacklog(conn: Connection, longest: number) {
  conn.on('packetCreate', ({ data = '' }: { data?: string | ArrayBuffer | Buffer }) => {
    const before = backlogOf(conn);
    const length = typeof data === 'string' ? data.length : data.byteLength;
    // With what the packet itself takes.
    const backlog = before + length + 200;
    backlogs.set(conn, backlog);
    // Not at once: the sender may be in the middle of a change.
    if (backlog > longest && before <= longest) setImmediate(dropConnection, conn);
  });
  conn.on('flush', () => backlogs.delete(conn));
}

function parse(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}

/**
 * For an event that comes thousands of times a second: takes its messages before socket.io reads them, which costs more
 * than handling them. `handle` has to check the payload and must not throw. Only one event can have this.
 */
export function listenEarly(socket: ChannelSocket, event: ClientEvent, handle: (payload: unknown) => void) {
  // For messages in another form, and for a second socket on the same connection.
  const widened: Socket = socket;
  widened.on<string>(event, handle);
  // The text of an event without an acknowledgement is 2["event",payload].
  const start = `2["${event}",`;
  earlyReaders.set(socket.conn, (data) => {
    const isOurs = typeof data === 'string' && data.startsWith(start) && socket.connected;
    const payload = isOurs ? parse(data.slice(start.length, -1)) : undefined;
    if (payload === undefined) return false;
    handle(payload);
    return true;
  });
}

/** Converts upload URLs in both directions between the stored form and the origin that this client uses. */
export function translateUploads(socket: ChannelSocket, origin: string) {
  const { conn } = socket;
  const write = conn.write.bind(conn);
  conn.write = (data, options, done) => {
    const shown = typeof data === 'string' ? showUploads(data, origin) : data;
    // A broadcast's options contain an encoded frame, which would be sent in place of the changed text.
    return write(shown, shown === data ? options : { compress: options?.compress }, done);
  };
  socket.use((packet, next) => {
    const payload: unknown = packet[1];
    if (
      typeof payload === 'object' &&
      payload &&
      'message' in payload &&
      typeof payload.message === 'string'
    ) {
      payload.message = storeUploads(payload.message, origin);
    }
    next();
  });
}
