import { createStore } from 'zustand/vanilla';
import { socketEvents } from '#rules/socketEvents.ts';
import { type Channel, canConnect, isConnecting, replaceConnection } from './channel.ts';
import { recordRoundTrip } from './match/clock.ts';
import { pause } from './pause.ts';
import { closeDeadConnections } from './rest/idleConnections.ts';
import { giveUpRequests } from './rest/running.ts';

const tickMs = 500;
/** Silence after which the server is asked for a sign of life. Elsewhere the phone's radio may rest longer. */
const quietTicks = { room: 2, elsewhere: 10 };
/** The server is asked this often anyway, to know how long messages travel. */
const measureTicks = { room: 10, elsewhere: Number.POSITIVE_INFINITY };
/** How much longer it may take until the connection counts as lost. */
const answerTicks = 3;
/** Time limit of a new connection that is opened to see whether the network works. */
const probeMs = 4000;
/** Between two of them while the network does not work. */
const probePauseMs = 1500;
/** When the network works again, the old connection speaks at about the same time as a new one. */
const graceMs = 300;

const mostPatience = 4;

/** Of a connection attempt. Doubled after each that was given up: a very slow line needs its time. */
const attemptTicks = 12;

/** Whether nothing comes from the server any more. */
export const connectionStore = createStore<{ isLost: boolean }>()(() => ({ isLost: false }));

const tell = (isLost: boolean) => {
  if (connectionStore.getState().isLost !== isLost) connectionStore.setState({ isLost });
};

/** Ends what waits on connections that the network has dropped. */
function giveUpLoads() {
  giveUpRequests();
  // Scripts and pictures on dead connections would never end, and browsers open only a few connections for one host.
  window.stop();
}

/**
 * Notices within three seconds in a room, and within seven elsewhere, that nothing comes from the server any more. When
 * the network drops everything on the old connection, as after a change from Wi-Fi to mobile data, but takes a new one,
 * the old one is replaced; the socket itself needs up to 25 seconds to notice. A network that only stalls keeps it, and
 * the voice chat with it.
 */
export function watchConnection(socket: Channel, place: keyof typeof quietTicks): () => void {
  const quiet = quietTicks[place];
  /** Counted in ticks: while the page is busy or asleep, neither they nor messages arrive. */
  let silence = 0;
  /** Doubled whenever the connection is replaced in vain: on a slow line, a new one needs its time. */
  let patience = 1;
  /** Since the last question. */
  let askedTicks = Number.POSITIVE_INFINITY;
  /** Since the socket began to connect. */
  let connectingTicks = 0;
  /** How long the last attempt had when it was given up. */
  let givenUpTicks = 0;
  let isAsking = false;
  let isProbing = false;
  let isStopped = false;

  const hear = () => {
    silence = 0;
    patience = 1;
    tell(false);
  };
  const ask = async () => {
    isAsking = true;
    askedTicks = 0;
    const askedAt = performance.now();
    try {
      await socket.emitWithAck(socketEvents.connectionCheck, {});
      recordRoundTrip(performance.now() - askedAt);
      hear();
    } catch {
      // The socket has disconnected.
    }
    isAsking = false;
  };
  const isSilent = () => !isStopped && socket.active && connectionStore.getState().isLost;

  const probe = async () => {
    isProbing = true;
    const sentAt = performance.now();
    const isNetworkUp = await canConnect(socket, probeMs);
    const fairMs = graceMs + performance.now() - sentAt;
    // A socket that is connecting itself needs longer than the probe.
    await pause(isNetworkUp ? (socket.connected ? graceMs : fairMs) : probePauseMs);
    isProbing = false;
    if (!isNetworkUp || !isSilent()) return;
    silence = 0;
    patience = Math.min(2 * patience, mostPatience);
    connectingTicks = 0;
    givenUpTicks = 0;
    giveUpLoads();
    replaceConnection(socket);
    void closeDeadConnections(2 * fairMs);
  };

  const welcome = () => {
    // This attempt was faster than the one given up: the network had dropped that one, and all other connections with it.
    if (connectingTicks < givenUpTicks) {
      giveUpLoads();
      void closeDeadConnections(2 * tickMs * (connectingTicks + 1));
    }
    givenUpTicks = 0;
    hear();
  };

  const tick = () => {
    if (document.hidden) return;
    connectingTicks = isConnecting(socket) ? connectingTicks + 1 : 0;
    // Chromium opens no other one beside it, and gives it up only after minutes.
    if (connectingTicks >= Math.max(attemptTicks, 2 * givenUpTicks)) {
      givenUpTicks = connectingTicks;
      connectingTicks = 0;
      replaceConnection(socket);
    }
    silence += 1;
    askedTicks += 1;
    const isDue = silence >= quiet || askedTicks >= measureTicks[place];
    if (isDue && !isAsking && socket.connected) void ask();
    const limit = (socket.connected ? quiet : quietTicks.room) + answerTicks;
    if (silence < limit * patience) return;
    tell(true);
    // The socket is inactive after the server has refused it.
    if (!isProbing && socket.active) void probe();
  };
  /** The connection may have died while the phone slept. */
  const wake = () => {
    silence = quiet - 1;
    tick();
  };
  const timer = setInterval(tick, tickMs);

  socket.onAny(hear);
  socket.on('connect', welcome);
  document.addEventListener('visibilitychange', wake);
  return () => {
    isStopped = true;
    clearInterval(timer);
    socket.offAny(hear);
    socket.off('connect', welcome);
    document.removeEventListener('visibilitychange', wake);
    tell(false);
  };
}
