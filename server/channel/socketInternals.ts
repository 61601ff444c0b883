/**
 * Everything that goes past socket.io's own layers or replaces them. It relies on how socket.io, engine.io,
 * socket.io-adapter and ws work inside, so `package.json` fixes their exact versions.
 */
import type { Socket } from 'socket.io';
import type { ClientEvent, ServerEvent, ServerMessages } from '#rules/channel/messages.ts';
import { showUploads, storeUploads } from '../files/origin.ts';
import type { ChannelSocket } from './connection.ts';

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

/**
 * Drops the message when the socket cannot take it at once. Frames go straight to the TCP connection, past the layers of
 * socket.io, which cost more than the write itself. That is safe because they write only whole frames themselves.
 */
export function sendReady(conn: ChannelSocket['conn'], { frame, text }: ReadyMessage) {
  if (conn.readyState !== 'open' || !conn.transport.writable) return;
  const { socket } = conn.request;
  // After an upgrade from polling, `request` is still the first one, on another connection.
  if (conn.transport.name !== 'websocket' || conn.upgraded) conn.write(text);
  else if (socket.writable && socket.writableLength === 0) socket.write(frame);
}

/** Connections whose messages `listenEarly` reads. */
const readEarly = new WeakSet<ChannelSocket['conn']>();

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
  const { conn } = socket;
  // For messages in another form, and for a second socket on the same connection.
  const widened: Socket = socket;
  widened.on<string>(event, handle);
  if (readEarly.has(conn)) return;
  readEarly.add(conn);
  const readers = conn.listeners('data');
  // The text of an event without an acknowledgement is 2["event",payload].
  const start = `2["${event}",`;
  conn.removeAllListeners('data');
  conn.on('data', (data: unknown) => {
    const isOurs = typeof data === 'string' && data.startsWith(start) && socket.connected;
    const payload = isOurs ? parse(data.slice(start.length, -1)) : undefined;
    if (payload !== undefined) handle(payload);
    else for (const read of readers) read.call(conn, data);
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
