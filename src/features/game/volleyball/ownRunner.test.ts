import { expect, test } from 'vitest';
import { SnapshotBuffer } from '#board-kit/realtime/snapshotBuffer.ts';
import { pageTimeOf } from '#board-kit/realtime/stream.ts';
import type { GroundMove } from '#rules/arenaMotion.ts';
import { createRandom } from '#rules/random.ts';
import type { SnapshotOf, VolleyballSnapshotData } from '#rules/records/realtime.ts';
import { arenaRunSpeed } from '#rules/sharedCharacter.ts';
import { volleyballSpawnPose } from '#rules/volleyball/court.ts';
import { awardMs, awardPace, type CourtRunner, runOnCourt } from '#rules/volleyball/running.ts';
import { OwnRunner } from './ownRunner.ts';

const spawn = { id: 'sara', ...volleyballSpawnPose(0, 2) };
const frameMs = 10;
const awardedAt = 20_000;

/** One direction of a line; messages keep their order. */
class Line<Message> {
  private readonly waiting: { at: number; message: Message }[] = [];
  private readonly delayOf: () => number;

  constructor(delayOf: () => number) {
    this.delayOf = delayOf;
  }

  send(now: number, message: Message) {
    this.waiting.push({ at: Math.max(now + this.delayOf(), this.waiting.at(-1)?.at ?? 0), message });
  }

  take(now: number) {
    return this.waiting.splice(0, this.waiting.filter(({ at }) => at <= now).length);
  }
}

const course = [1, -1, 0, -1, 1, 0];

/** Runs to and fro, with rests; the last one is long. */
const stickAt = (now: number): GroundMove => ({
  x: 0,
  z: now < 28_000 ? (course[Math.floor(now / 700) % course.length] ?? 0) : 0,
});

test.each([
  { line: 'a good line', least: 15, most: 20, slide: 0.5 },
  { line: '150 ms each way', least: 150, most: 150, slide: 0.5 },
  { line: '400 ms each way', least: 400, most: 400, slide: 0.5 },
  { line: 'an uneven line', least: 150, most: 400, slide: 3 },
])('he follows the stick at once and ends where the server has him, over $line', ({ least, most, slide }) => {
  const random = createRandom(5);
  const delayOf = () => least + random() * (most - least);
  const up = new Line<{ sentAt: number; move: GroundMove }>(delayOf);
  const down = new Line<SnapshotOf<'volleyball'>>(delayOf);
  const runner: CourtRunner = { ...spawn, side: 0, at: { ...spawn }, velocity: { x: 0, z: 0 } };
  const [buffer, own] = [new SnapshotBuffer(), new OwnRunner()];
  let input = { sentAt: 0, move: { x: 0, z: 0 } };
  let inputLagMs: number | null = null;
  let drawn = spawn;
  /** Fastest movement that the stick does not explain, in units a second. */
  let fastest = 0;
  for (let now = 0; now < 30_000; now += frameMs) {
    // The phone's clock is an hour late.
    const serverTime = pageTimeOf(now) + 3_600_000;
    for (const { message } of up.take(now)) {
      input = message;
      inputLagMs = serverTime - pageTimeOf(input.sentAt);
    }
    const isAwarded = now >= awardedAt && now < awardedAt + awardMs;
    runOnCourt(runner, input.move, (frameMs / 1000) * (isAwarded ? awardPace : 1));
    if (now % 50 === 0) {
      const data: VolleyballSnapshotData = {
        players: [{ ...spawn, ...runner.at }],
        inputLagsMs: [inputLagMs],
        ball: { x: 0, y: 5, z: 0 },
        points: [0, 0],
        scoringSide: isAwarded ? 0 : null,
        sounds: [],
        endsAt: 0,
      };
      down.send(now, { gameSlug: 'volleyball', matchId: '', roomId: '', tick: now, serverTime, data });
    }
    for (const { message } of down.take(now)) buffer.push(message, now);
    const move = stickAt(now);
    if (now % 50 === 20) up.send(now, { sentAt: now, move });
    const last = drawn.z;
    drawn = own.step(buffer, [], spawn, move, frameMs / 1000, now).pose;
    // Nobody can foresee a point, but its end.
    const isSurprised = now >= awardedAt && now < awardedAt + awardMs + 500;
    const unasked = (drawn.z - last) / (frameMs / 1000) - move.z * arenaRunSpeed;
    if (now > 2000 && !isSurprised) fastest = Math.max(fastest, Math.abs(unasked));
  }
  expect(fastest).toBeLessThan(slide);
  expect(drawn.z).toBeCloseTo(runner.at.z, 1);
});
