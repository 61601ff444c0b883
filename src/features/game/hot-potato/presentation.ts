import type { HotPotatoState } from '#rules/hot-potato/state.ts';
import type { UserId } from '#rules/records/ids.ts';

/** How long the bomb flies. */
export const hotPotatoPassMs = 500;
/** How long thrower and receiver are seen throwing and catching. */
export const hotPotatoThrowClipMs = 550;

interface Pass {
  fromId: UserId;
  toId: UserId;
  /** `performance.now()` */
  startedAt: number;
}

export interface ShownExplosion {
  key: string;
  victimId: UserId | null;
  /** `performance.now()` */
  startedAt: number;
}

/** What the board shows of the state's changes, which arrive at once but take time to be seen. */
export interface Presentation {
  /** Number of the last pass that was shown or is older than the board. */
  seenPass: number;
  /** The bomb in the air. */
  flight: Pass | null;
  /** The players whose arms still move. */
  throwing: Pass | null;
  /** The latest explosion. */
  explosion: ShownExplosion | null;
}

export function explosionKeyOf({ lastExplosion }: Pick<HotPotatoState, 'lastExplosion'>): string | null {
  return lastExplosion && `${lastExplosion.round}:${lastExplosion.userId}:${lastExplosion.at}`;
}

/** An explosion names its victim by UUID or by public id. */
const findVictim = ({ players, lastExplosion }: HotPotatoState) =>
  players.find(({ id }) => id === lastExplosion?.userId) ??
  players.find(({ userId }) => userId === lastExplosion?.userId);

/** Passes from before the board was opened are not shown; the last explosion is. */
export const startPresentation = ({ lastTransfer, passSequence }: HotPotatoState): Presentation => ({
  seenPass: Math.max(lastTransfer?.passSequence ?? 0, passSequence),
  flight: null,
  throwing: null,
  explosion: null,
});

/** Starts what is new in the state. An explosion waits until the bomb has landed. */
export function followState(last: Presentation, state: HotPotatoState, now: number): Presentation {
  let next = last;
  const { lastTransfer } = state;
  if (lastTransfer && lastTransfer.passSequence > last.seenPass) {
    const { fromUserId: fromId, toUserId: toId, passSequence } = lastTransfer;
    const pass = { fromId, toId, startedAt: now };
    next =
      fromId && toId
        ? { ...last, seenPass: passSequence, flight: pass, throwing: pass }
        : { ...last, seenPass: Math.max(last.seenPass, state.passSequence) };
  }
  const key = explosionKeyOf(state);
  if (key === null || key === next.explosion?.key || next.flight) return next;
  const victimId = findVictim(state)?.id ?? null;
  return { ...next, throwing: null, explosion: { key, victimId, startedAt: now } };
}

/** The state as it was before its explosion. */
export function getPreExplosionState(state: HotPotatoState): HotPotatoState {
  const victim = findVictim(state);
  return {
    ...state,
    status: 'playing',
    lastExplosion: null,
    matchWinnerUserId: null,
    endedBy: null,
    players: state.players.map((player) => (player === victim ? { ...player, isAlive: true } : player)),
  };
}

export function presentedState(state: HotPotatoState, { explosion }: Presentation): HotPotatoState {
  const key = explosionKeyOf(state);
  return key === null || key === explosion?.key ? state : getPreExplosionState(state);
}
