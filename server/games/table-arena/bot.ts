/*
 * Picks a bot's next action at the table. Until the gun is picked up, the bot uses an item or
 * takes the gun; after that, it chooses whom to shoot. Both choices rest on the chance that the
 * next shell is live. Although the state holds the shells in order, the bot uses only their
 * proportions, unless it has looked at the next one.
 */
import type { Random } from '#rules/random.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { BotDifficulty } from '#rules/records/user.ts';
import type { TableArenaItemKind } from '#rules/table-arena/state.ts';
import type { GameAction } from '../module.ts';
import { nextToSkip } from './items.ts';
import type { ServerState } from './load.ts';

/** Probability that a bot thinks about its items at all. */
const attention: Record<BotDifficulty, number> = { easy: 0.25, medium: 0.6, hard: 0.9 };
/** Probability of a shot at itself although a blank is only likely. */
const courage = 0.35;

/** Probability that the next shell is live, by what the bot knows. */
function dangerFor({ known, shells }: ServerState, userId: UserId): number {
  // What another player has seen is ignored.
  if (known?.userId === userId) return known.shell === 'live' ? 1 : 0;
  // Two live shells among five give 0.4. The minimum of 1 avoids dividing by zero when the gun is
  // empty.
  return shells.filter((shell) => shell === 'live').length / Math.max(1, shells.length);
}

function chooseItem(state: ServerState, userId: UserId, random: Random): string | null {
  const me = state.players.find(({ id }) => id === userId);
  if (!me) return null;
  const danger = dangerFor(state, userId);
  // Also true without a look, once all the remaining shells are of one kind.
  const isSure = danger === 0 || danger === 1;
  const victim = nextToSkip(state, userId);
  const isUseful: Record<TableArenaItemKind, boolean> = {
    life: me.lives < state.startingLives,
    peek: !isSure,
    double: danger === 1 && state.extraShotsRemaining === 0,
    invert: isSure && danger === 0,
    eject: !isSure && danger < 0.5 && state.shells.length > 1,
    // Nobody should have to wait for long.
    skip: victim !== undefined && state.playedIds.includes(victim),
  };
  const useful = me.items.filter(({ kind }) => isUseful[kind]);
  // With nothing useful the index finds no item, and the null makes the bot pick up the gun.
  return useful[Math.floor(random() * useful.length)]?.id ?? null;
}

export function chooseTableAction(
  state: ServerState,
  userId: UserId,
  difficulty: BotDifficulty,
  random: Random,
): GameAction | null {
  if (!state.gunPickedUp) {
    const itemId = random() < attention[difficulty] ? chooseItem(state, userId, random) : null;
    return itemId ? { type: 'table_arena:use_item', payload: { itemId } } : { type: 'table_arena:pickup' };
  }
  const danger = dangerFor(state, userId);
  const shootsItself = danger === 0 || (danger < 0.5 && random() < courage);
  // The random part stays below one half, so among whole numbers of lives it only breaks ties: 3
  // lives always rank above 2.
  const [strongest] = state.players
    .filter(({ id, isAlive }) => isAlive && id !== userId)
    .map(({ id, lives }) => ({ id, rank: lives + random() / 2 }))
    .sort((a, b) => b.rank - a.rank);
  const targetUserId = shootsItself ? userId : strongest?.id;
  return targetUserId ? { type: 'table_arena:shoot', payload: { targetUserId } } : null;
}
