import { io, Manager, type Socket } from 'socket.io-client';
import type { ClientListeners, ServerListeners } from '#rules/channel/messages.ts';
import { socketEvents } from '#rules/socketEvents.ts';
import { SOCKET_URL } from './addresses.ts';
import { createProofToken } from './credentials/deviceKey.ts';
import { getServerClockOffset } from './match/clock.ts';
import { showToast } from './messages/toastStore.ts';
import { buildApiUrl, fetchWithTimeout } from './rest/client.ts';
import { handleDailyGameLimitError } from './rest/dailyLimit.ts';
import { closeDeadConnections } from './rest/idleConnections.ts';

/** Long enough to read it beside the page that opens. */
const noticeDurationMs = 8000;

interface Handshake {
  token: string;
  proof?: string;
}

export type Channel = Socket<ServerListeners, ClientListeners>;

/** The app's only socket, and the session token that its handshakes send. */
let socket: Channel | null = null;
let socketToken = '';

/** Clock offset with which the latest handshake was signed. */
let handshakeOffset = 0;

/** Called for every connection attempt, so that each has a fresh proof. */
export function createSocketAuth(token: string) {
  return async (answer: (handshake: Handshake) => void) => {
    const line = socket?.io.engine;
    handshakeOffset = getServerClockOffset();
    const proof = await createProofToken().catch(() => undefined);
    // If the connection was replaced meanwhile, the new one sends its own handshake.
    if (socket?.io.engine === line) answer(proof ? { token, proof } : { token });
  };
}

/**
 * The device's clock was changed while offline: the proof had a wrong time, and socket.io does not retry after a
 * refusal. Measures the clock again by any response of the server, then reconnects.
 */
async function correctClock(refused: Channel) {
  const isCorrected = () => getServerClockOffset() !== handshakeOffset;
  if (!isCorrected()) await fetchWithTimeout(buildApiUrl('/health')).catch(() => undefined);
  if (isCorrected() && socket === refused && !refused.active) refused.connect();
}

const lineOptions = {
  autoConnect: false,
  transports: ['websocket', 'polling'],
  tryAllTransports: true,
  upgrade: true,
  path: '/socket.io/',
  // Without a WebSocket, each waits for the server's next message; one comes at least every 10 s.
  requestTimeout: 20_000,
};

/**
 * The library lets an attempt to connect that was given up go on until it succeeds. As Chromium opens one WebSocket for a
 * host at a time, an attempt that has died with its network would hold up all later ones for minutes.
 */
function endGivenUpAttempts(manager: Manager) {
  const end = () => {
    const { id, transport } = manager.engine;
    // An open connection has its id from the server, and sends what is still waiting before it closes.
    if (!id) transport.close();
  };
  manager.on('error', end);
  manager.on('close', end);
}

function createSocket(token: string): Channel {
  const created: Channel = io(SOCKET_URL, { ...lineOptions, auth: createSocketAuth(token) });
  endGivenUpAttempts(created.io);
  created.on(socketEvents.roomError, (refusal) => handleDailyGameLimitError(refusal));
  created.on(socketEvents.roomAbsenceNotice, ({ message }) => showToast(message, 'info', noticeDurationMs));
  created.on('connect_error', ({ message }) => {
    if (message === 'Device proof has expired') void correctClock(created);
  });
  return created;
}

/** Returns the socket and connects it if necessary. Call it in effects and handlers, not in every render. */
export function getSocket(token: string): Channel {
  if (!socket) {
    socket = createSocket(token);
  } else if (socketToken !== token) {
    // Also aborts a connection attempt with the old token. Listeners are kept.
    socket.disconnect();
    socket.auth = createSocketAuth(token);
  }
  socketToken = token;
  // A second handshake during a connection attempt would make the server close the connection.
  if (!socket.active) socket.connect();
  return socket;
}

export const isConnected = () => socket?.connected === true;

/** Disconnects and keeps the listeners until `resumeSocket` or `getSocket` connects again. */
export function pauseSocket() {
  socket?.disconnect();
}

export function resumeSocket() {
  if (socket && !socket.active) socket.connect();
}

/** Whether an attempt of the socket itself is on its way, not a pause between two. */
export const isConnecting = ({ active, connected, io }: Channel) =>
  active && !connected && io.engine.readyState !== 'closed';

/** Whether a new connection reaches the server within the time limit. Opens one beside the socket's own. */
export function canConnect(beside: Channel, timeout: number): Promise<boolean> {
  // Without a WebSocket, one request could get an old connection that is dead.
  if (beside.io.engine.transport.name === 'polling') return closeDeadConnections(timeout);
  const options = { ...lineOptions, transports: ['websocket'], reconnection: false, timeout };
  const probe = new Manager(SOCKET_URL, options);
  endGivenUpAttempts(probe);
  return new Promise((resolve) => {
    probe.open((error) => {
      probe.engine.close();
      resolve(!error);
    });
  });
}

/** Replaces a connection on which nothing comes any more; waiting for its end would take the socket 25 seconds. */
export function replaceConnection(lost: Channel) {
  lost.disconnect();
  lost.connect();
}

export function closeSocket() {
  socket?.disconnect();
  socket = null;
  socketToken = '';
}
