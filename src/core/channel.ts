import { io, type Socket } from 'socket.io-client';
import type { ClientListeners, ServerListeners } from '#runtime/rules/channel/messages.ts';
import { socketEvents } from '#runtime/rules/socketEvents.ts';
import { SOCKET_URL } from './addresses.ts';
import { createProofToken } from './credentials/deviceKey.ts';
import { getServerClockOffset } from './match/clock.ts';
import { buildApiUrl, fetchWithTimeout } from './rest/client.ts';
import { handleDailyGameLimitError } from './rest/dailyLimit.ts';

interface Handshake {
  token: string;
  proof?: string;
}

export type Channel = Socket<ServerListeners, ClientListeners>;

/** The app's one channel, and the session token that its handshakes carry. */
let socket: Channel | null = null;
let socketToken = '';

/** What the clock was taken to be wrong by when the latest handshake was signed. */
let handshakeOffset = 0;

/** Runs for every connection attempt, so that each one carries a fresh proof. */
export function createSocketAuth(token: string) {
  return async (answer: (handshake: Handshake) => void) => {
    const line = socket?.io.engine;
    handshakeOffset = getServerClockOffset();
    const proof = await createProofToken().catch(() => undefined);
    // Meanwhile the line may have been replaced: the new one makes its own handshake.
    if (socket?.io.engine === line) answer(proof ? { token, proof } : { token });
  };
}

/**
 * The device's clock was set while the line was down: the handshake bore a wrong time, which is refused for good.
 * Any answer of the server tells the right one.
 */
async function correctClock(refused: Channel) {
  const isCorrected = () => getServerClockOffset() !== handshakeOffset;
  if (!isCorrected()) await fetchWithTimeout(buildApiUrl('/health')).catch(() => undefined);
  if (isCorrected() && socket === refused && !refused.active) refused.connect();
}

function createSocket(token: string): Channel {
  const created: Channel = io(SOCKET_URL, {
    autoConnect: false,
    auth: createSocketAuth(token),
    transports: ['websocket', 'polling'],
    tryAllTransports: true,
    upgrade: true,
    path: '/socket.io/',
  });
  created.on(socketEvents.roomError, (refusal) => handleDailyGameLimitError(refusal));
  created.on('connect_error', ({ message }) => {
    if (message === 'Device proof has expired') void correctClock(created);
  });
  return created;
}

/** Gives the channel, connecting it where it is not: call it in effects and handlers, never while drawing. */
export function getSocket(token: string): Channel {
  if (!socket) {
    socket = createSocket(token);
  } else if (socketToken !== token) {
    // Also ends an attempt that is under way with the old token. Listeners stay.
    socket.disconnect();
    socket.auth = createSocketAuth(token);
  }
  socketToken = token;
  // A second handshake beside one that is under way would make the server hang up.
  if (!socket.active) socket.connect();
  return socket;
}

/** The channel stays silent, with its listeners, until it is resumed or asked for. */
export function pauseSocket() {
  socket?.disconnect();
}

export function resumeSocket() {
  if (socket && !socket.active) socket.connect();
}

export function closeSocket() {
  socket?.disconnect();
  socket = null;
  socketToken = '';
}
