/*
 * Holds a whole table arena state in React and changes it by buttons as a server would by
 * messages. Each action merges a partial state; the phase, the end of a peek and the death view
 * are then derived from the result and passed to the view. Who holds the gun is kept outside that
 * state, and the view changes it through the grab and release callbacks. `quality` in the query
 * sets the starting graphics, and `deadly` lets live shots kill.
 */
import { useRef, useState } from 'react';
import { isGraphicsQuality } from '#core/settings/graphics.ts';
import { useDeathView } from '#features/game/table-arena/scene/deathView.ts';
import { TableArenaView } from '#features/game/table-arena/scene/TableArenaView.tsx';
import { pickupEndOf, useTableMoment } from '#features/game/table-arena/tableClock.ts';
import {
  type TableArenaItemKind,
  type TableArenaPlayer,
  type TableArenaSeat,
  type TableArenaState,
  tableArenaItemKinds,
  tableArenaSeats,
} from '#rules/table-arena/state.ts';
import { tableArenaPickupMs, tableArenaShotMs, tableArenaTurnLeadMs } from '#rules/table-arena/timing.ts';
import { ActionButtons, otherQuality } from './boardWithoutMatch.tsx';

const skins = ['pahlavan', 'fireman', 'ice_mummy', 'hmost'];
/**
 * The order becomes the order of the players, which 'next turn' follows.
 */
const seats = { 2: ['south', 'north'], 3: ['south', 'east', 'north'], 4: tableArenaSeats } as const;

const inFuture = (ms: number) => new Date(Date.now() + ms).toISOString();

/**
 * Deals one item of each kind around the table: with two seats, kinds 0, 2 and 4 go to the first
 * player and 1 and 3 to the second. An item's id is its kind, which is unique because no kind is
 * dealt twice.
 */
function createState(count: 2 | 3 | 4): TableArenaState {
  const items = tableArenaItemKinds.map((kind, i) => ({ id: kind, kind, owner: i % count }));
  return {
    game: 'table_arena',
    status: 'playing',
    currentRound: 1,
    startingLives: 3,
    players: seats[count].map(
      (seat: TableArenaSeat, i): TableArenaPlayer => ({
        id: seat,
        userId: seat,
        avatarUrl: null,
        seat,
        lives: 3,
        isAlive: true,
        skinItemId: skins[i] ?? null,
        items: items.filter(({ owner }) => owner === i),
      }),
    ),
    currentTurnUserId: 'south',
    turnStartedAt: null,
    turnDurationSeconds: 25,
    gunPickedUp: false,
    gunPickupEndsAt: null,
    loadRevealEndsAt: null,
    liveCount: 2,
    shellsRemaining: 5,
    extraShotsRemaining: 0,
    lastShot: null,
    lastItemUse: null,
    pendingSkipPlayerIds: [],
    matchWinnerUserId: null,
  };
}

/** The table arena without a server: scripts click its buttons and photograph the scene. */
export function TableArenaScene() {
  const query = new URLSearchParams(location.search);
  const wanted = query.get('quality');
  const [quality, setQuality] = useState(isGraphicsQuality(wanted) ? wanted : 'high');
  const [count, setCount] = useState<2 | 3 | 4>(4);
  // Null means watching: no player matches it for the death view, and items can't be used.
  const [viewer, setViewer] = useState<string | null>('south');
  const [state, setState] = useState(() => createState(4));
  const [holderId, setHolderId] = useState<string | null>(null);
  const [winnerSeat, setWinnerSeat] = useState<TableArenaSeat | null>(null);
  const [touched, setTouched] = useState('');
  // Mirrors `holderId`. The ref can be read at once, before the next render, while the state makes
  // the scene render; `hold` sets both so they agree. A release by anyone but the holder in the
  // ref is ignored.
  const holder = useRef<string | null>(null);
  const moment = useTableMoment(state);
  // Merges into the latest state, so several changes before a render add up. Values that callers
  // work out from `state` still come from the render they were made in.
  const change = (next: Partial<TableArenaState>) => setState((current) => ({ ...current, ...next }));
  const hold = (id: string | null) => {
    holder.current = id;
    setHolderId(id);
  };
  const deathView = useDeathView(
    state.players.find(({ id }) => id === viewer),
    state.lastShot,
  );
  // Whoever acts, for shots and items alike; never null, since south steps in when nobody has the
  // turn.
  const on = state.currentTurnUserId ?? 'south';

  const pickUp = () => {
    change({ gunPickedUp: true, gunPickupEndsAt: inFuture(tableArenaPickupMs) });
  };
  // Records a shot with the next sequence number, 1 for the first, and puts the gun down. Only a
  // live shell with `deadly` in the query hurts, and it takes all lives at once; otherwise the
  // players stay as they were and the same seat can be shot again. The next turn starts after the
  // length of the shot plus 3.1 seconds.
  const shoot = (target: string, shell: 'live' | 'blank') => {
    change({
      lastShot: {
        sequence: (state.lastShot?.sequence ?? 0) + 1,
        shooterUserId: on,
        targetUserId: target,
        shell,
      },
      gunPickedUp: false,
      currentTurnUserId: 'west',
      turnStartedAt: inFuture(tableArenaShotMs + 3100),
      players: state.players.map((player) =>
        player.id === target && shell === 'live' && query.has('deadly')
          ? { ...player, lives: 0, isAlive: false }
          : player,
      ),
    });
  };
  // Announces the use of an item without taking it from its owner, so it can be repeated. The
  // clock serves as sequence number, and the id equals the kind, as `createState` deals it. For
  // other kinds than 'skip' the spread value is false and adds nothing.
  const use = (kind: TableArenaItemKind) => {
    const presentationEndsAt = inFuture(tableArenaTurnLeadMs);
    change({
      lastItemUse: { sequence: Date.now(), itemId: kind, playerId: on, kind, presentationEndsAt },
      ...(kind === 'skip' && { pendingSkipPlayerIds: ['north'] }),
    });
  };

  // Rebuilt on each render, so the buttons act on the current turn and state. The keys are the
  // labels, shown in this order.
  const actions: Record<string, () => void> = {
    'pick up': pickUp,
    'shoot east': () => shoot('east', 'live'),
    'shoot north': () => shoot('north', 'live'),
    'shoot west': () => shoot('west', 'live'),
    'shoot self': () => shoot(on, 'live'),
    'blank self': () => shoot(on, 'blank'),
    life: () => use('life'),
    peek: () => use('peek'),
    skip: () => use('skip'),
    // Both times lie 2.9 seconds ahead, so the turn starts as the reveal ends.
    load: () => change({ loadRevealEndsAt: inFuture(2900), turnStartedAt: inFuture(2900) }),
    'next turn': () => {
      const ids = state.players.map(({ id }) => id);
      // Wraps around: from the last of four seats, (3 + 1) % 4 gives the first. An id that isn't
      // at the table has index -1 and leads to the first seat too.
      const next = ids[(ids.indexOf(on) + 1) % ids.length] ?? null;
      change({ currentTurnUserId: next, turnStartedAt: null, loadRevealEndsAt: null, gunPickedUp: false });
    },
    // The winner's seat is separate from the match state, so both are set here.
    winner: () => {
      change({ status: 'finished', matchWinnerUserId: 'north' });
      setWinnerSeat('north');
    },
    // Nothing here sets the viewer again, so watching lasts until a reload.
    watch: () => setViewer(null),
    '2 seats': () => {
      // The count is the view's key, so a change mounts a new view; the new state is set in the
      // same batch, so that view starts with the right players.
      setCount(2);
      setState(createState(2));
    },
    '3 seats': () => {
      setCount(3);
      setState(createState(3));
    },
    quality: () => setQuality(otherQuality[quality]),
  };
  return (
    <main dir="ltr" className="flex h-dvh flex-col bg-black text-white text-xs">
      <div className="relative min-h-0 flex-1">
        <TableArenaView
          key={count}
          state={state}
          currentUserId={viewer}
          quality={quality}
          phase={moment.phase}
          peekEndsAt={moment.peekEndsAt}
          pickupEndsAt={pickupEndOf(state)}
          deathView={deathView.mode}
          winnerSeat={winnerSeat}
          canUseItems={on === viewer && !state.gunPickedUp && holderId === null}
          holderId={holderId}
          holder={holder}
          grabGun={hold}
          releaseGun={(id) => holder.current === id && hold(null)}
          onPickUpGun={pickUp}
          onUseItem={setTouched}
        />
        {deathView.isBlack && <div className="absolute inset-0 bg-black" />}
      </div>
      <output>
        {quality} {holderId} {touched}
      </output>
      <ActionButtons actions={actions} />
    </main>
  );
}
