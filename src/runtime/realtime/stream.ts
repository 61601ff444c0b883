import type { Channel } from '#core/channel.ts';
import type { MatchReference } from '#runtime/rules/records/match.ts';
import type { GameInputMessage, GameSnapshotMessage, RealtimeSlug } from '#runtime/rules/records/realtime.ts';
import { socketEvents } from '#runtime/rules/socketEvents.ts';

let lastSeq = 0;

/** Rises over reloads of the page too, as long as the phone's clock does. */
export function nextInputSeq(now = Date.now()): number {
  lastSeq = Math.max(lastSeq + 1, now * 1000);
  return lastSeq;
}

type SnapshotFor<Slug extends RealtimeSlug> = Extract<GameSnapshotMessage, { gameSlug: Slug }>;

export interface SnapshotListener<Slug extends RealtimeSlug> {
  /** The stream begins, now and after every connection: what comes next may be older than what was. */
  onStart(): void;
  onSnapshot(snapshot: SnapshotFor<Slug>): void;
}

/** Hears the snapshots of one match until the returned function is called. */
export function hearSnapshots<Slug extends RealtimeSlug>(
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

export type CharacterInput = Pick<GameInputMessage, 'moveX' | 'moveY' | 'fire' | 'arena3DPose'>;

/** Fills in what all inputs have in common. */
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
 * Sends what `read` gives, again and again, until the returned function is called; null sends nothing. An input
 * that cannot leave at once is dropped: the next one follows soon.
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
