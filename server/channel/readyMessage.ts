import type { ServerEvent, ServerMessages } from '#rules/channel/messages.ts';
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
