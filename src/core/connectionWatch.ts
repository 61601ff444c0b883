import { socketEvents } from '#rules/socketEvents.ts';
import type { Channel } from './channel.ts';

const tickMs = 500;
/** Silence after which the server is asked for a sign of life, and after which the connection counts as lost. */
const quietTicks = 2;
const lostTicks = 5;

/**
 * Tells within three seconds when nothing comes from the server any more, and when it is back. The socket itself needs
 * up to 25 seconds to notice a network that silently drops everything.
 */
export function watchConnection(socket: Channel, onChange: (isLost: boolean) => void): () => void {
  /** Counted in ticks: while the page is busy or asleep, neither they nor messages arrive. */
  let silence = 0;
  let isAsking = false;
  let isLost = false;

  const tell = (lost: boolean) => {
    if (lost === isLost) return;
    isLost = lost;
    onChange(lost);
  };
  const hear = () => {
    silence = 0;
    tell(false);
  };
  const ask = async () => {
    isAsking = true;
    // Rejected when the socket disconnects.
    await socket.emitWithAck(socketEvents.connectionCheck, {}).then(hear, () => {});
    isAsking = false;
  };
  const timer = setInterval(() => {
    silence += 1;
    if (silence >= lostTicks) tell(true);
    if (silence >= quietTicks && !isAsking && socket.connected) void ask();
  }, tickMs);

  socket.onAny(hear);
  socket.on('connect', hear);
  return () => {
    clearInterval(timer);
    socket.offAny(hear);
    socket.off('connect', hear);
    tell(false);
  };
}
