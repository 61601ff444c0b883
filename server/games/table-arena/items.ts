/*
 * Applies the items that players use before a shot. `playItem` finds the item, takes it out of the
 * player's hand, records the use and passes that new state to the effect of its kind. States are
 * copied, never changed, so when an effect refuses, the removal is lost with it and the player
 * still has the item.
 */
import type { UserId } from '#rules/records/ids.ts';
import type { TableArenaItemUse, TableArenaShell } from '#rules/table-arena/state.ts';
import { tableArenaLoadRevealMs, tableArenaTurnLeadMs } from '#rules/table-arena/timing.ts';
import { Refusal } from '../../refusal.ts';
import type { Moment } from '../module.ts';
import { isoTime } from '../turns.ts';
import { loadGun, type ServerState } from './load.ts';
import { idsAfter } from './turns.ts';

/** Lives above those of the start. */
const spareLives = 1;
const doubledShots = 2;

const turnedOver = (shell: TableArenaShell): TableArenaShell => (shell === 'live' ? 'blank' : 'live');

/**
 * With 3 starting lives a player can reach 4; at 4 the item is refused.
 */
function gainLife(state: ServerState, userId: UserId): ServerState {
  const isFull = state.players.some(
    ({ id, lives }) => id === userId && lives >= state.startingLives + spareLives,
  );
  if (isFull) throw new Refusal('جان شما کامل است.');
  const players = state.players.map((player) =>
    player.id === userId ? { ...player, lives: player.lives + 1 } : player,
  );
  return { ...state, players };
}

/** Whose turn an item of this player would skip. */
export const nextToSkip = (state: ServerState, userId: UserId): UserId | undefined =>
  idsAfter(state, userId).find((id) => id !== userId && !state.pendingSkipPlayerIds.includes(id));

/**
 * Players already waiting to be skipped are passed over, so a second item hits the next opponent
 * instead of the same one twice.
 */
function skipNext(state: ServerState, userId: UserId): ServerState {
  const next = nextToSkip(state, userId);
  if (!next) throw new Refusal('نوبت همه حریف‌ها از قبل رد شده است.');
  return { ...state, pendingSkipPlayerIds: [...state.pendingSkipPlayerIds, next] };
}

function eject(state: ServerState, { now, random }: Moment): ServerState {
  const shells = state.shells.slice(1);
  // What a player knew was about the shell that is now gone, so it is cleared.
  const ejected = { ...state, shells, shellsRemaining: shells.length, known: null };
  if (shells.length > 0) return ejected;
  const turnStartedAt = isoTime(now + tableArenaLoadRevealMs);
  // Ejecting the last shell starts a new round: `loadGun` also deals items, and the turn starts
  // only when the reveal of the new load ends. The used item is already gone, so a player who held
  // three has room for a new one.
  return { ...loadGun(ejected, random), turnStartedAt, loadRevealEndsAt: turnStartedAt };
}

function invert(state: ServerState, shell: TableArenaShell): ServerState {
  const { known, shells } = state;
  return {
    ...state,
    shells: [turnedOver(shell), ...shells.slice(1)],
    known: known && { ...known, shell: turnedOver(known.shell) },
  };
}

/** The player on turn uses one of his items. */
export function playItem(state: ServerState, userId: UserId, itemId: string, moment: Moment): ServerState {
  const item = state.players.find(({ id }) => id === userId)?.items.find(({ id }) => id === itemId);
  // Read before the effect runs, because ejecting or inverting replaces the first shell.
  const [shell] = state.shells;
  if (!item) throw new Refusal('Item not found');
  if (!shell) throw new Refusal('Chamber is empty');
  const { kind } = item;
  const lastItemUse: TableArenaItemUse = {
    sequence: (state.lastItemUse?.sequence ?? 0) + 1,
    itemId,
    playerId: userId,
    kind,
    ...(kind === 'eject' && { ejectedShell: shell }),
    ...(kind === 'peek' && {
      peekedShell: shell,
      presentationEndsAt: isoTime(moment.now + tableArenaTurnLeadMs),
    }),
  };
  const used: ServerState = {
    ...state,
    lastItemUse,
    players: state.players.map((player) =>
      player.id === userId ? { ...player, items: player.items.filter(({ id }) => id !== itemId) } : player,
    ),
  };
  switch (kind) {
    case 'life':
      return gainLife(used, userId);
    case 'peek':
      return { ...used, known: { userId, shell } };
    case 'eject':
      return eject(used, moment);
    case 'skip':
      return skipNext(used, userId);
    case 'double':
      // Added to what is left, not set: with 1 extra shot remaining, the player has 3.
      return { ...used, extraShotsRemaining: used.extraShotsRemaining + doubledShots };
    case 'invert':
      return invert(used, shell);
  }
}
