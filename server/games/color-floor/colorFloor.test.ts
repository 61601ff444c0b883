/*
 * Plays whole matches of the colour game without a server or a real clock. A `Play` holds the
 * world, the time of its next tick and the last snapshot; the helpers feed inputs to the world,
 * tick it and wait until the snapshot shows what a test needs. Matches are seeded, so each run
 * meets the same floors. One group of tests covers who wins and in which order the others lose,
 * another how late or impossible claims of a phone are judged, and the last lets bots play to the
 * end.
 */
import { expect, test } from 'vitest';
import { integrateArenaPose } from '#rules/arenaMotion.ts';
import { createRandom } from '#rules/random.ts';
import type { ArenaPlayerPose, ColorFloorSnapshotData } from '#rules/records/realtime.ts';
import type { BotDifficulty } from '#rules/records/user.ts';
import { arenaRunSpeed, colorFloorTileCenter, colorFloorTileIndexAt } from '#rules/sharedCharacter.ts';
import type { BotInput } from '../../realtime/game.ts';
import { colorFloor } from './colorFloor.ts';
import type { FloorWorld } from './floorWorld.ts';

/**
 * Four ticks a second, the pace for which `walkTo` slows down near its goal.
 */
const tickMs = 250;
const resting = { seq: 1, moveX: 0, moveZ: 0, jumps: false };

interface Play {
  world: FloorWorld;
  now: number;
  data: ColorFloorSnapshotData;
}

/**
 * Starts a match at time 0 and ticks it once, so that the placeholder round is replaced by a real
 * one before a test reads it.
 */
function begin(playerCount: number, fallingTiles: boolean, seed = 1): Play {
  const random = createRandom(seed);
  const players = Array.from({ length: playerCount }, (_, seatIndex) => {
    const id = `player${seatIndex}`;
    return { id, userId: id, avatarUrl: null, seatIndex, items: {}, skinItemId: null };
  });
  const settings = { fallingTiles };
  const state = colorFloor.create({ players, ownerId: 'player0', settings, random });
  const world = colorFloor.begin({ state, settings, now: 0, startsAt: 0, random });
  const play = { world, now: 0, data: { players: [], round: null as never } };
  tick(play);
  return play;
}

function tick(play: Play) {
  play.world.tick({ now: play.now, seconds: tickMs / 1000 });
  const { data, gameSlug } = play.world.snapshot();
  if (gameSlug !== 'color_floor') throw new Error(`A snapshot of ${gameSlug}`);
  play.data = data;
  // From here on `now` is the time of the next tick, one step ahead of the snapshot in `data`.
  play.now += tickMs;
}

/**
 * Runs `step` before each tick, so its inputs count in that tick. The limit of about 1000 ticks is
 * 250 seconds of match time and turns an endless wait into an error.
 */
function tickUntil(play: Play, isReached: (data: ColorFloorSnapshotData) => boolean, step = () => {}) {
  for (let count = 0; !isReached(play.data); count += 1) {
    if (count > 1000) throw new Error('It never comes to that.');
    step();
    tick(play);
  }
}

const poseOf = ({ data }: Play, id: string) => {
  const pose = data.players.find((player) => player.id === id);
  if (!pose) throw new Error(`${id} is not in the snapshot.`);
  return pose;
};

/** Walks straight to the middle of a tile, as a bot does. */
function walkTo(pose: ArenaPlayerPose, tile: number): BotInput {
  const goal = colorFloorTileCenter(tile);
  const [x, z] = [goal.x - pose.x, goal.z - pose.z];
  // Far from the goal the stick is fully deflected. Within a quarter of a second's run it is
  // deflected less, so that one tick ends on the goal and not beyond it.
  const length = Math.max(arenaRunSpeed / 4, Math.hypot(x, z));
  return { moveX: x / length, moveZ: z / length };
}

const nearestTile = ({ x, z }: ArenaPlayerPose, isWanted: (tile: number) => boolean) => {
  const distance = (tile: number) => {
    const centre = colorFloorTileCenter(tile);
    return Math.hypot(centre.x - x, centre.z - z);
  };
  return [...Array(64).keys()].filter(isWanted).sort((a, b) => distance(a) - distance(b))[0] ?? 0;
};

/** Sends everyone to a tile whose colour is, or is not, the target. */
function send(play: Play, isSafe: (id: string) => boolean) {
  const { tiles, target } = play.data.round;
  for (const pose of play.data.players) {
    if (pose.motion === 'fall') continue;
    // Both sides must agree: who is to be safe gets the nearest tile of the target colour, and who
    // is not gets the nearest tile of another colour.
    const tile = nearestTile(pose, (index) => (tiles[index] === target) === isSafe(pose.id));
    play.world.input(pose.id, { ...resting, ...walkTo(pose, tile) });
  }
}

/**
 * Plays one stage to its end. The players are sent again before each tick of the move phase, since
 * their poses change as they run.
 */
function playStage(play: Play, isSafe: (id: string) => boolean) {
  tickUntil(play, ({ round }) => round.phase === 'move');
  tickUntil(
    play,
    ({ round }) => round.phase === 'drop',
    () => send(play, isSafe),
  );
  const { stage } = play.data.round;
  // A decided match stays in its last stage, so waiting for a new stage number alone would never
  // end.
  tickUntil(play, ({ round }) => round.stage !== stage || play.world.ending() !== null);
}

test.each<[string, (id: string) => boolean, string[], Record<string, number>]>([
  [
    'one stays and wins',
    (id: string) => id === 'player1',
    ['player1'],
    { player0: 0, player1: 1, player2: 0 },
  ],
  ['all fall together and nobody wins', () => false, [], { player0: 0, player1: 0, player2: 0 }],
])('%s', (_, isSafe, winners, score) => {
  const play = begin(3, false);
  // Everybody survives the first stage, so the decision falls in stage 2.
  playStage(play, () => true);
  expect(play.world.ending()).toBeNull();
  playStage(play, isSafe);
  const losers = ['player0', 'player1', 'player2'].filter((id) => !winners.includes(id));
  expect(play.world.ending()).toEqual({ winners, losers, shown: { score } });
  // The board goes on showing the floor on which the match was decided.
  expect(play.data.round).toMatchObject({ phase: 'drop', stage: 2, remainingMs: 0 });
});

test('losers are sorted by how long they lasted', () => {
  const play = begin(4, false);
  // One player falls in stage 1, one leaves after it and one falls in stage 2. The losers are
  // listed from the last to go to the first.
  playStage(play, (id) => id !== 'player0');
  play.world.leave('player2');
  playStage(play, (id) => id === 'player3');
  expect(play.world.ending()?.losers).toEqual(['player1', 'player2', 'player0']);
});

test('who leaves loses, and the last one left wins at once', () => {
  const play = begin(2, false);
  // The world notices the decision at the next tick, without waiting for a drop.
  play.world.leave('player0');
  tick(play);
  expect(play.world.ending()).toMatchObject({ winners: ['player1'], losers: ['player0'] });
});

test('the winner has won although he leaves before the last fall is over', () => {
  const play = begin(2, false);
  tickUntil(play, ({ round }) => round.phase === 'move');
  const isWinner = (id: string) => id === 'player1';
  tickUntil(
    play,
    ({ players }) => players.some(({ motion }) => motion === 'fall'),
    () => send(play, isWinner),
  );
  // The match is decided at the fall, but its ending is held back until the drop phase is over.
  expect(play.world.ending()).toBeNull();
  // Who is out keeps his place when he leaves.
  expect(play.world.isOut('player1')).toBe(true);
  play.world.leave('player1');
  tickUntil(play, () => play.world.ending() !== null);
  expect(play.world.ending()).toMatchObject({ winners: ['player1'], losers: ['player0'] });
});

/**
 * The first stage on a phone with a delay in both directions: the player runs to the tile beside him and crosses its
 * edge shortly before or after his own screen shows the drop. Returns how he ends on the server.
 */
function crossLate(delayMs: number, beforeDropMs: number, seed: number) {
  const play = begin(2, false, seed);
  const { tiles, target } = play.data.round;
  let own = poseOf(play, 'player0');
  const tile = colorFloorTileIndexAt(own.x, own.z);
  // Only a start on a tile that will drop, with a safe one to the right, is of use; other seeds
  // return null.
  if (tiles[tile] === target || tiles[tile + 1] !== target) return null;

  // Carries snapshots to the phone and claims to the server, each one delay after it was sent.
  // Both delays must be multiples of 10 ms, because a message is delivered only at the step that
  // matches its time exactly.
  const messages: { at: number; deliver: () => void }[] = [];
  let shown = play.data;
  // The first drop comes at 6000 ms on the server, so with a delay of 400 ms the phone shows it at
  // 6400.
  const dropShownAt = 6000 + delayMs;
  const runMs = (1000 * 1.1) / arenaRunSpeed;
  for (let now = play.now; now <= 8000; now += 10) {
    if (now === play.now) {
      tick(play);
      const { data } = play;
      messages.push({
        at: now + delayMs,
        deliver: () => {
          shown = data;
        },
      });
    }
    for (const { at, deliver } of messages) if (at === now) deliver();
    // The phone stops moving and sending once it shows the drop. Messages on their way are still
    // delivered, as that happens above.
    if (shown.round.phase === 'drop') continue;
    const isRunning = now > dropShownAt - beforeDropMs - runMs;
    own = integrateArenaPose(own, own, { x: isRunning ? 1 : 0, z: 0 }, 0.01, true);
    // `seenAt` is the server's time of what the phone shows now, one delay ago.
    const claim = { ...resting, pose: own, seenAt: now - delayMs };
    // Every 50 ms, and the last time as long before the drop as possible.
    if ((now - dropShownAt) % 50 !== 0) continue;
    // With a delay of 400 ms the last claim leaves at 6350 and arrives at 6750, long after the
    // tiles dropped on the server.
    messages.push({
      at: now + delayMs,
      deliver: () => play.world.input('player0', claim),
    });
  }
  // Makes sure that the simulated run itself crossed the edge, or failed to, as the case demands.
  expect(colorFloorTileIndexAt(own.x, own.z)).toBe(beforeDropMs > 0 ? tile + 1 : tile);
  return poseOf(play, 'player0').motion;
}

test('who reaches a safe tile in time on his own screen survives, also with 400 ms of delay each way', () => {
  // The set must hold a motion besides null, so at least one of the 60 seeds has to offer a usable
  // start, and all usable ones must end alike.
  const endings = (delayMs: number, beforeDropMs: number) =>
    new Set([...Array(60).keys()].map((seed) => crossLate(delayMs, beforeDropMs, seed)));
  for (const delayMs of [10, 50, 150, 400]) {
    expect(endings(delayMs, 20)).toEqual(new Set([null, 'idle']));
    expect(endings(delayMs, -100)).toEqual(new Set([null, 'fall']));
  }
});

// A claim that is 850 ms old and one that is 100 seconds old give the same 1250 ms, so an older
// claim buys no further time.
test.each([
  ['a good line', 80, 500],
  ['400 ms each way', 850, 1250],
  ['a page that claims to see nothing new', 100_000, 1250],
])('who stays on a dropping tile falls after it, over %s', (_, ageMs, fallMs) => {
  const play = begin(2, true);
  const dropOf = ({ x, z }: ArenaPlayerPose) => play.data.round.dropAtMs?.[colorFloorTileIndexAt(x, z)] ?? 0;
  // The player whose tile drops first is followed, because tiles still due after the decision are
  // spared.
  const [pose] = play.data.players.toSorted((a, b) => dropOf(a) - dropOf(b));
  if (!pose) throw new Error('Nobody plays.');
  const dropAtMs = dropOf(pose);
  tickUntil(
    play,
    () => poseOf(play, pose.id).motion === 'fall',
    () => play.world.input(pose.id, { ...resting, pose, seenAt: play.now - ageMs }),
  );
  const late = (play.data.round.elapsedMs ?? 0) - dropAtMs;
  expect(late).toBeGreaterThanOrEqual(fallMs);
  // A fall shows only in a snapshot, so it may be seen up to one tick late.
  expect(late).toBeLessThan(fallMs + tickMs);
});

test('nobody leaps to a safe tile or walks over a hole', () => {
  const play = begin(2, true, 3);
  tickUntil(play, ({ round }) => (round.elapsedMs ?? 0) > 6000);
  const pose = poseOf(play, 'player0');
  // The claimed place is too far away to be reached in one tick, so the server must keep the old
  // one.
  const far = { ...pose, x: -pose.x - 5, z: pose.z + 5 };
  play.world.input('player0', { ...resting, pose: far });
  tick(play);
  expect(poseOf(play, 'player0')).toMatchObject({ x: pose.x, z: pose.z });

  const { dropAtMs = [] } = play.data.round;
  tickUntil(
    play,
    () => poseOf(play, 'player0').motion === 'fall',
    () => {
      const own = poseOf(play, 'player0');
      // These tiles dropped before the 6000 ms that have already passed, so the player walks into
      // an open hole.
      const hole = nearestTile(own, (tile) => (dropAtMs[tile] ?? 0) < 6000);
      play.world.input('player0', { ...resting, ...walkTo(own, hole) });
    },
  );
  const { x, z } = poseOf(play, 'player0');
  expect(dropAtMs[colorFloorTileIndexAt(x, z)]).toBeLessThan(play.data.round.elapsedMs ?? 0);
});

test('bots decide every match within three minutes', () => {
  const levels: BotDifficulty[] = ['easy', 'medium', 'hard'];
  for (let seed = 0; seed < 60; seed += 1) {
    // Size and skill both follow the seed modulo 3, so pairs are easy bots, fours medium and
    // eights hard. Even seeds play with falling tiles, odd ones with stages.
    const play = begin([2, 4, 8][seed % 3] ?? 2, seed % 2 === 0, seed);
    tickUntil(
      play,
      () => play.world.ending() !== null,
      () => {
        for (const { id } of play.data.players) {
          const wish = play.world.steer(id, levels[seed % levels.length] ?? 'medium');
          if (wish) play.world.input(id, { ...resting, ...wish });
        }
      },
    );
    expect(play.now).toBeLessThan(180_000);
    const standing = play.data.players.filter(({ motion }) => motion !== 'fall').map(({ id }) => id);
    // Holds for a draw as well: when the last players fall together, both lists are empty.
    expect(play.world.ending()?.winners).toEqual(standing);
  }
});
