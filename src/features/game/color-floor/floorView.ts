import type { UserId } from '#rules/records/ids.ts';
import type {
  ArenaPlayerPose,
  ColorFloorRound,
  RealtimeArenaState,
  SnapshotOf,
} from '#rules/records/realtime.ts';
import { colorFloorDropMs } from '#rules/sharedCharacter.ts';

export type FloorOutcome = 'won' | 'lost';

/** What panel and floor show of the latest snapshots. */
export interface ColorFloorView {
  round: ColorFloorRound;
  /** `performance.now()` when the snapshot arrived. */
  receivedAt: number;
  survivors: number;
  /**
   * When the user was first seen falling: the number of the stage, or the elapsed milliseconds of the survival phase;
   * null while he is in the game.
   */
  eliminatedAt: number | null;
  /** UUID of the first player who is still in the game. */
  spectatorId: UserId | null;
}

const hasFallen = ({ motion }: ArenaPlayerPose) => motion === 'fall';

/** Seconds on the panel's clock; only the move phase has one. */
const secondsShown = ({ phase, remainingMs }: ColorFloorRound) =>
  phase === 'move' ? Math.ceil(remainingMs / 1000) : null;

/** The view after a snapshot; the same object when nothing that is shown has changed. */
export function nextFloorView(
  last: ColorFloorView | null,
  { round, players }: SnapshotOf<'color_floor'>['data'],
  userId: UserId | null,
  receivedAt: number,
): ColorFloorView {
  const standing = players.filter((pose) => !hasFallen(pose));
  const isOut = players.some((pose) => pose.id === userId && hasFallen(pose));
  const isSurvival = round.phase === 'survival';
  const previous = last && (last.round.phase === 'survival') === isSurvival ? last : null;
  const now = isSurvival ? (round.elapsedMs ?? 0) : round.stage;
  const view: ColorFloorView = {
    round,
    receivedAt,
    survivors: standing.length,
    eliminatedAt: isOut ? (previous?.eliminatedAt ?? now) : null,
    spectatorId: standing[0]?.id ?? null,
  };
  if (isSurvival || previous?.round.stage !== round.stage) return view;
  const isUnchanged =
    previous.round.phase === round.phase &&
    secondsShown(previous.round) === secondsShown(round) &&
    previous.eliminatedAt === view.eliminatedAt &&
    previous.survivors === view.survivors &&
    previous.spectatorId === view.spectatorId;
  // A stage keeps its tiles.
  return isUnchanged ? previous : { ...view, round: { ...round, tiles: previous.round.tiles } };
}

/** Whom the camera follows instead of the user, who first sees his own fall. */
export function watchedPlayer(view: ColorFloorView | null): UserId | null {
  if (!view || view.eliminatedAt === null) return null;
  const { eliminatedAt, round, spectatorId } = view;
  const isFallSeen =
    round.phase === 'survival'
      ? (round.elapsedMs ?? 0) >= eliminatedAt + colorFloorDropMs
      : round.stage !== eliminatedAt;
  return isFallSeen ? spectatorId : null;
}

/** Whether the user moves his character himself. */
export const canMoveOn = (view: ColorFloorView | null): boolean =>
  view !== null &&
  view.eliminatedAt === null &&
  view.round.phase !== 'drop' &&
  !(view.round.phase === 'survival' && typeof view.round.endedAtMs === 'number');

/** Null during the match, and for spectators. */
export function outcomeOf(
  { players, score, status }: RealtimeArenaState,
  userId: UserId | null,
): FloorOutcome | null {
  if (status !== 'finished' || userId === null || !players.some(({ id }) => id === userId)) return null;
  return score[userId] === 1 ? 'won' : 'lost';
}
