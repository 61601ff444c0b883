/*
 * Works out which sounds a change between two states calls for, and after what delay, without
 * playing any. It keeps nothing between calls, so the caller must pass the previous state each
 * time, or null to have no old card or result announced. One change can yield several sounds, such
 * as a played card and a turn signal.
 */
import type { HokmState } from '#rules/hokm/hokm.ts';
import type { UserId } from '#rules/records/ids.ts';
import { hokmDeckIntroMs } from './dealTiming.ts';
import type { HokmSound } from './sounds.ts';

export interface PlannedSound {
  sound: HokmSound;
  /** Milliseconds from now. */
  delay: number;
  /** Volume factor, 1 by default. */
  factor?: number;
}

const cards = (count: number, start: number, gap: number, factor: number): PlannedSound[] =>
  Array.from({ length: count }, (_, index) => ({ sound: 'cardDeal', delay: start + gap * index, factor }));

const isChoosing = (state: HokmState | null) =>
  state?.status === 'playing' && state.phase === 'choosing_trump';

/** Identifies this player's current turn; null during other turns. */
const hokmTurnKey = (state: HokmState | null, userId: UserId | null) =>
  state?.status === 'playing' && state.phase === 'playing' && state.currentTurnUserId === userId
    ? state.turnStartedAt
    : null;

/** Sounds for the change from one state to the next. `before` is null for the page's first state. */
export function planHokmSounds(
  before: HokmState | null,
  state: HokmState,
  userId: UserId | null,
): PlannedSound[] {
  const sounds: PlannedSound[] = [];
  const isDealt = isChoosing(before) && state.phase === 'playing';
  const newCards = state.myHand.length - (before?.myHand.length ?? 0);
  if (isChoosing(state) && !isChoosing(before)) {
    sounds.push(...cards(12, 40, 90, 0.55), { sound: 'dealFour', delay: hokmDeckIntroMs + 60 });
  } else if (isDealt) {
    // Without new cards one sound is still planned, and more than 13 are cut. For 13 cards they
    // start at 80, 125 and so on to 80 + 45 * 12 = 620 ms.
    sounds.push(...cards(Math.min(13, Math.max(1, newCards)), 80, 45, 0.85));
  }
  if (before && state.lastPlay && state.lastPlay.playedAt !== before.lastPlay?.playedAt) {
    sounds.push({ sound: 'cardDeal', delay: 0 });
  }
  const turn = hokmTurnKey(state, userId);
  // The key is the turn's start time, so a player who leads again right after his own card hears a
  // new signal, while a repeated state stays silent.
  if (turn && turn !== hokmTurnKey(before, userId)) {
    sounds.push({ sound: 'ding', delay: before ? (isDealt ? 520 : 120) : 180 });
  }
  const team = state.players.find(({ id }) => id === userId)?.team;
  if (
    before &&
    before.status !== 'finished' &&
    state.status === 'finished' &&
    team &&
    state.matchWinnerTeam
  ) {
    sounds.push({ sound: team === state.matchWinnerTeam ? 'win' : 'lost', delay: 200 });
  }
  return sounds;
}
