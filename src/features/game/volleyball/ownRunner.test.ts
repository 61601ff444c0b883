/*
 * Tests OwnRunner against a simulated server, without a real clock or network. In steps of 10 ms,
 * play moves the server's runner, sends snapshots down and stick inputs up through two delayed
 * lines, and records where the player is drawn and where the server has him. The first test
 * compares the drawn speed with the stick and the final places with each other; the second looks
 * at the moment when a ball comes down.
 */
import { expect, test } from 'vitest';
import { SnapshotBuffer } from '#board-kit/realtime/snapshotBuffer.ts';
import { pageTimeOf } from '#board-kit/realtime/stream.ts';
import type { GroundMove } from '#rules/arenaMotion.ts';
import { createRandom } from '#rules/random.ts';
import type { SnapshotOf, VolleyballSnapshotData } from '#rules/records/realtime.ts';
import { arenaRunSpeed } from '#rules/sharedCharacter.ts';
import { volleyballSpawnPose } from '#rules/volleyball/court.ts';
import { flyOn } from '#rules/volleyball/flight.ts';
import { awardMs, awardPace, type CourtRunner, runOnCourt } from '#rules/volleyball/running.ts';
import { OwnRunner } from './ownRunner.ts';

const spawn = { id: 'sara', ...volleyballSpawnPose(0, 2) };
const frameMs = 10;

/** One direction of a line; messages keep their order. */
class Line<Message> {
  private readonly waiting: { at: number; message: Message }[] = [];
  private readonly delayOf: () => number;

  constructor(delayOf: () => number) {
    this.delayOf = delayOf;
  }

  send(now: number, message: Message) {
    // A message never overtakes the one queued before it: if one sent at 0 takes 400 ms, another
    // sent at 50 with a delay of 150 also arrives at 400, not at 200.
    this.waiting.push({ at: Math.max(now + this.delayOf(), this.waiting.at(-1)?.at ?? 0), message });
  }

  take(now: number) {
    // Arrival times never fall along the queue, so the messages that are due are its first ones
    // and their count is enough to cut them off.
    return this.waiting.splice(0, this.waiting.filter(({ at }) => at <= now).length);
  }
}

interface Frame {
  now: number;
  /** Along z; the server's is what it has at this moment. */
  drawn: number;
  served: number;
}

interface Course {
  endMs: number;
  /** The stick's deflection along z. */
  stickAt: (now: number) => number;
  isAwarded?: (now: number) => boolean;
  ballAt?: (now: number) => VolleyballSnapshotData['ball'];
}

/** Plays on a phone whose clock is an hour late, with the server's part of running. */
function play(delayOf: () => number, { ballAt, endMs, isAwarded, stickAt }: Course): Frame[] {
  const up = new Line<{ sentAt: number; move: GroundMove }>(delayOf);
  const down = new Line<SnapshotOf<'volleyball'>>(delayOf);
  // The place is a copy, because running changes it and spawn is used again for every snapshot and
  // step.
  const runner: CourtRunner = { ...spawn, side: 0, at: { ...spawn }, velocity: { x: 0, z: 0 } };
  const [buffer, own] = [new SnapshotBuffer(), new OwnRunner()];
  let input = { sentAt: 0, move: { x: 0, z: 0 } };
  let inputLagMs: number | null = null;
  const frames: Frame[] = [];
  // The order matters: the server takes inputs that have arrived, runs and then sends its state;
  // after that the phone takes snapshots and draws. The served place of a frame therefore already
  // includes that frame's run.
  for (let now = 0; now < endMs; now += frameMs) {
    const serverTime = pageTimeOf(now) + 3_600_000;
    for (const { message } of up.take(now)) {
      input = message;
      // The lag contains the hour between the clocks as well as the way up. It stays null until a
      // first input arrives.
      inputLagMs = serverTime - pageTimeOf(input.sentAt);
    }
    const isSlow = isAwarded?.(now) === true;
    runOnCourt(runner, input.move, (frameMs / 1000) * (isSlow ? awardPace : 1));
    if (now % 50 === 0) {
      const data: VolleyballSnapshotData = {
        players: [{ ...spawn, ...runner.at }],
        inputLagsMs: [inputLagMs],
        ball: ballAt?.(now) ?? { x: 4, y: 5, z: 0 },
        points: [0, 0],
        scoringSide: isSlow ? 0 : null,
        sounds: [],
        endsAt: 0,
      };
      down.send(now, { gameSlug: 'volleyball', matchId: '', roomId: '', tick: now, serverTime, data });
    }
    for (const { message } of down.take(now)) buffer.push(message, now);
    const move = { x: 0, z: stickAt(now) };
    // Inputs leave 20 ms after the snapshots' beat, so a turn of the stick at 700 is sent at 720,
    // while the step below gets it at once.
    if (now % 50 === 20) up.send(now, { sentAt: now, move });
    const shown = buffer.sample(now) ?? [];
    const { pose } = own.step(buffer, shown, spawn, move, frameMs / 1000, now);
    frames.push({ now, drawn: pose.z, served: runner.at.z });
  }
  return frames;
}

test.each([
  { line: 'a good line', least: 15, most: 20, slide: 0.6 },
  { line: '150 ms each way', least: 150, most: 150, slide: 0.6 },
  { line: '400 ms each way', least: 400, most: 400, slide: 0.6 },
  { line: 'an uneven line', least: 150, most: 400, slide: 4 },
])('he follows the stick at once and ends where the server has him, over $line', ({ least, most, slide }) => {
  const random = createRandom(5);
  // The directions add up to 0, so a full round of 4.2 seconds does not carry him steadily to one
  // side. From 28 seconds on the stick rests, which leaves 2 seconds for both places to settle.
  const way = [1, -1, 0, -1, 1, 0];
  const stickAt = (now: number) => (now < 28_000 ? (way[Math.floor(now / 700) % way.length] ?? 0) : 0);
  const awardedAt = 20_000;
  const isAwarded = (now: number) => now >= awardedAt && now < awardedAt + awardMs;
  const frames = play(() => least + random() * (most - least), { endMs: 30_000, stickAt, isAwarded });
  /** Fastest movement that the stick does not explain, in units a second. */
  let fastest = 0;
  for (const [index, { drawn, now }] of frames.entries()) {
    // Nobody can foresee a point, but its end.
    const isSurprised = now >= awardedAt && now < awardedAt + awardMs + 500;
    // The first 2 seconds do not count either: the average lag starts from the first inputs and
    // needs time to settle.
    if (now < 2000 || isSurprised) continue;
    const speed = (drawn - (frames[index - 1]?.drawn ?? 0)) / (frameMs / 1000);
    fastest = Math.max(fastest, Math.abs(speed - stickAt(now) * arenaRunSpeed));
  }
  expect(fastest).toBeLessThan(slide);
  // A precision of 1 digit lets the two places differ by less than 0.05.
  expect(frames.at(-1)?.drawn).toBeCloseTo(frames.at(-1)?.served ?? 0, 1);
});

test('over a slow line he meets a ball where the server has him when it comes down', () => {
  const latency = 200;
  const thrownAt = 3000;
  // The ball starts at positive x and flies towards negative x, to the side of the player. Until
  // thrownAt the flight time is held at 0, so it hangs at its start.
  const throwing = { at: { x: 3, y: 1, z: 0 }, velocity: { x: -3.5, y: 5.7, z: 0 } };
  const ballAt = (now: number) => flyOn(throwing, Math.max(0, now - thrownAt) / 1000).at;
  const frames = play(() => latency, { endMs: 5500, stickAt: (now) => (now > 3400 ? 1 : 0), ballAt });
  // At this height it touches a player.
  const touchAt = frames.find(({ now }) => now > 4000 && ballAt(now).y < 1.6)?.now ?? 0;
  const served = frames.find(({ now }) => now === touchAt)?.served ?? 0;
  // What the server has at the touch needs the way down before the phone can show it, so the drawn
  // place is read 300 ms later.
  const isSeenAt = touchAt + latency + 100;
  const drawn = frames.find(({ now }) => now >= isSeenAt)?.drawn ?? 0;
  // Makes sure that he has really run by then; for a player who stands still the next check would
  // prove little.
  expect(served).toBeGreaterThan(1);
  // Without waiting he would be 1.4 units ahead.
  expect(Math.abs(drawn - served)).toBeLessThan(0.7);
});
