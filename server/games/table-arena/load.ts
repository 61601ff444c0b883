import { type Random, shuffle } from '#rules/random.ts';
import type { UserId } from '#rules/records/ids.ts';
import {
  type TableArenaItem,
  type TableArenaPlayer,
  type TableArenaShell,
  type TableArenaState,
  tableArenaItemKinds,
} from '#rules/table-arena/state.ts';

const fewestShells = 3;
const mostShells = 6;
/** As many as fit side by side on a phone's screen. */
const mostItems = 3;

/** The state with what the phones must not know. */
export interface ServerState extends TableArenaState {
  /** The next shell first. */
  shells: TableArenaShell[];
  /** A player who looked at the next shell, and whether it is live. */
  known: { userId: UserId; shell: TableArenaShell } | null;
  /** In the order in which they left the game. */
  eliminatedIds: UserId[];
  firstTurnUserId: UserId;
  /** Players who have had a turn since they were last skipped. */
  playedIds: UserId[];
  /** Number of items dealt. */
  dealtItems: number;
  /** Set after a turn has run out: when the gun fires by itself, milliseconds since the epoch. */
  firesAt: number | null;
}

/** Loads the gun and gives every living player an item. */
export function loadGun<State extends ServerState>(state: State, random: Random): State {
  const count = fewestShells + Math.floor(random() * (mostShells - fewestShells + 1));
  const liveCount = 1 + Math.floor(random() * Math.ceil(count / 2));
  const shells = Array.from<unknown, TableArenaShell>({ length: count }, (_, place) =>
    place < liveCount ? 'live' : 'blank',
  );
  let { dealtItems } = state;
  const deal = (player: TableArenaPlayer): TableArenaPlayer => {
    const kind = tableArenaItemKinds[Math.floor(random() * tableArenaItemKinds.length)];
    if (!kind || !player.isAlive || player.items.length >= mostItems) return player;
    dealtItems += 1;
    const item: TableArenaItem = { id: `item-${dealtItems}`, kind };
    return { ...player, items: [...player.items, item] };
  };
  return {
    ...state,
    players: state.players.map(deal),
    dealtItems,
    currentRound: state.currentRound + 1,
    shells: shuffle(shells, random),
    shellsRemaining: count,
    liveCount,
    known: null,
  };
}
