/*
 * Keeps a whole hot potato state in React and feeds it to the real board, so buttons take the
 * place of server messages. The query string sets the starting quality, the number of players and
 * whether they wear skins. Each action builds a complete next state from the one of the current
 * render, and the board's own move callback runs the same `pass` as the button. `start` has to
 * come first, because `pass` and `explode` do nothing while nobody holds the bomb.
 */
import { useState } from 'react';
import { isGraphicsQuality } from '#core/settings/graphics.ts';
import { Board } from '#features/game/hot-potato/Board.tsx';
import type { HotPotatoState } from '#rules/hot-potato/state.ts';
import type { UserId } from '#rules/records/ids.ts';
import { ActionButtons, boardWithoutMatch, otherQuality } from './boardWithoutMatch.tsx';

const names = ['آرش', 'سارا محمدی', 'Nika', 'کیان', 'پریسا', 'بردیا'];
/**
 * Matched to `names` by index; the null leaves the fifth player without a skin even when skins are
 * on.
 */
const skins = ['pahlavan', 'fireman', 'ice_mummy', 'hmost', null, 'lava_mummy'];

const inFuture = (ms: number) => new Date(Date.now() + ms).toISOString();

/**
 * The name doubles as id and user id, so names must stay unique. `slice` caps the players at six,
 * and a count of zero or text that isn't a number gives an empty table.
 */
function createState(count: number, hasSkins: boolean): HotPotatoState {
  return {
    game: 'hot_potato',
    status: 'playing',
    currentRound: 1,
    players: names.slice(0, count).map((id, seatIndex) => ({
      id,
      userId: id,
      avatarUrl: null,
      seatIndex,
      isAlive: true,
      skinItemId: hasSkins && skins[seatIndex] ? `table_arena_skin_${skins[seatIndex]}` : null,
    })),
    bombHolderUserId: null,
    currentTurnUserId: null,
    turnStartedAt: null,
    turnDurationSeconds: 15,
    passSequence: 0,
    lastTransfer: null,
    lastExplosion: null,
    beepPanicSeconds: 5,
    matchWinnerUserId: null,
    endedBy: null,
  };
}

/** Hot potato without a server: scripts click its buttons and photograph the scene. */
export function HotPotatoScene() {
  const query = new URLSearchParams(location.search);
  const wanted = query.get('quality');
  const [quality, setQuality] = useState(isGraphicsQuality(wanted) ? wanted : 'high');
  // Built lazily, not again on each render. `plain` counts by its presence, so `?plain=` also
  // removes the skins.
  const [state, setState] = useState(() =>
    createState(Number(query.get('players') ?? 6), !query.has('plain')),
  );
  const me = state.players[0]?.id ?? null;
  // Holder and turn change together through this, so the two can't name different players.
  const give = (userId: UserId | null) => ({ bombHolderUserId: userId, currentTurnUserId: userId });

  // Hands the bomb to the next living player in seat order. With six alive and the holder at index
  // 5, (5 + 1) % 6 gives index 0. Without a holder `findIndex` gives -1 and so also index 0, which
  // is why the holder is checked as well as the receiver.
  const pass = () => {
    const alive = state.players.filter(({ isAlive }) => isAlive);
    const place = alive.findIndex(({ id }) => id === state.bombHolderUserId);
    const receiver = alive[(place + 1) % alive.length];
    if (!receiver || !state.bombHolderUserId) return;
    const passSequence = state.passSequence + 1;
    const lastTransfer = { fromUserId: state.bombHolderUserId, toUserId: receiver.id, passSequence };
    setState({ ...state, ...give(receiver.id), passSequence, lastTransfer });
  };
  // Kills the holder and gives the bomb to the first living player, not to the next seat. If two
  // were alive, one remains: the game finishes, that player wins and nobody holds the bomb.
  const explode = () => {
    const victim = state.bombHolderUserId;
    if (!victim) return;
    const players = state.players.map((player) =>
      player.id === victim ? { ...player, isAlive: false } : player,
    );
    const alive = players.filter(({ isAlive }) => isAlive);
    const isOver = alive.length < 2;
    // The explosion records the round it ended while the state moves on: one in round 1 is stored
    // with round 1 and leaves `currentRound` at 2.
    setState({
      ...state,
      ...give(isOver ? null : (alive[0]?.id ?? null)),
      players,
      status: isOver ? 'finished' : 'playing',
      matchWinnerUserId: isOver ? (alive[0]?.id ?? null) : null,
      lastExplosion: { round: state.currentRound, userId: victim, at: inFuture(0) },
      currentRound: state.currentRound + 1,
      turnStartedAt: inFuture(3000),
    });
  };
  const actions: Record<string, () => void> = {
    start: () => setState({ ...state, ...give(me), turnStartedAt: inFuture(5800) }),
    pass,
    explode,
    quality: () => setQuality(otherQuality[quality]),
  };
  return (
    <main dir="ltr" className="flex h-dvh flex-col bg-black text-white text-xs">
      <div className="relative min-h-0 flex-1">
        <Board
          {...boardWithoutMatch}
          state={state}
          sendMove={pass}
          currentUserId={me}
          quality={quality}
          nameByPlayerId={new Map(state.players.map(({ id }) => [id, id]))}
        />
      </div>
      <ActionButtons actions={actions} />
    </main>
  );
}
