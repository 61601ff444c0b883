import type { Channel } from '#core/channel.ts';
import type { MatchReference } from '#rules/records/match.ts';
import type { GameInputMessage, GameSnapshotMessage, RealtimeSlug } from '#rules/records/realtime.ts';
import { socketEvents } from '#rules/socketEvents.ts';

/** Milliseconds since the epoch as the page counts them: a change of the device's clock makes no jump. */
export const pageTimeOf = (localTime: number) => performance.timeOrigin + localTime;

let lastSeq = 0;

/** Based on the time, so that it also increases over reloads of the page. */
function nextInputSeq(): number {
  lastSeq = Math.max(lastSeq + 1, Math.floor(pageTimeOf(performance.now()) * 1000));
  return lastSeq;
}

type SnapshotFor<Slug extends RealtimeSlug> = Extract<GameSnapshotMessage, { gameSlug: Slug }>;

export interface SnapshotListener<Slug extends RealtimeSlug> {
  /** Called now and after every reconnection: the next snapshot may be older than the last one. */
  onStart(): void;
  onSnapshot(snapshot: SnapshotFor<Slug>): void;
}

/** Listens to the snapshots of one match. Returns a function that ends it. */
export function listenToSnapshots<Slug extends RealtimeSlug>(
  socket: Pick<Channel, 'on' | 'off'>,
  { gameSlug, matchId, roomId }: MatchReference & { gameSlug: Slug },
  { onSnapshot, onStart }: SnapshotListener<Slug>,
): () => void {
  const isOurs = (snapshot: GameSnapshotMessage): snapshot is SnapshotFor<Slug> =>
    snapshot.gameSlug === gameSlug && snapshot.matchId === matchId && snapshot.roomId === roomId;
  const take = (snapshot: GameSnapshotMessage) => {
    if (isOurs(snapshot)) onSnapshot(snapshot);
  };
  socket.on(socketEvents.gameSnapshot, take);
  socket.on('connect', onStart);
  onStart();
  return () => {
    socket.off(socketEvents.gameSnapshot, take);
    socket.off('connect', onStart);
  };
}

export type CharacterInput = Pick<GameInputMessage, 'moveX' | 'moveY' | 'fire' | 'arena3DPose' | 'seenAt'>;

/** An input message with its common fields. */
export const inputMessage = (
  { matchId, roomId }: MatchReference,
  input: Partial<GameInputMessage>,
): GameInputMessage => ({
  roomId,
  matchId,
  seq: nextInputSeq(),
  moveX: 0,
  moveY: 0,
  aimX: 0,
  aimY: 0,
  fire: false,
  ...input,
});

/**
 * Regularly sends what `read` returns, unless it is null. Returns a function that stops it. Inputs are volatile: those
 * that cannot be sent at once are dropped, as newer ones follow.
 */
export function sendInputs(
  socket: Pick<Channel, 'connected' | 'volatile'>,
  match: MatchReference,
  everyMs: number,
  read: () => CharacterInput | null,
): () => void {
  const timer = setInterval(() => {
    const input = socket.connected ? read() : null;
    if (input) socket.volatile.emit(socketEvents.gameInput, inputMessage(match, input));
  }, everyMs);
  return () => clearInterval(timer);
}
