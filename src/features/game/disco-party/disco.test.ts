/*
 * Checks the disco's arithmetic without drawing anything: places, camera, beats and dance clock.
 * Time is simulated by calling step or read once per imagined frame, so the results do not depend
 * on the machine's speed. The camera tests combine the director with viewRow to see which dancers
 * fit on narrow screens.
 */
import { describe, expect, it } from 'vitest';
import { BeatDetector } from './beatLevels.ts';
import { CameraDirector, discoCameraShots } from './cameraDirector.ts';
import { beatSeconds, DanceClock } from './danceClock.ts';
import { getDiscoSeatPosition } from './dancerPlaces.ts';
import { applyEasing } from './easing.ts';
import { viewRow } from './rowView.ts';

// Each entry is a count and the expected x and z of its dancers. A gap of 0.82 puts two at 0.41 to
// either side; the back row's gap is a tenth wider, 0.902, which gives 0.451.
it.each([
  [1, [[0, 0]]],
  [
    2,
    [
      [-0.41, 0],
      [0.41, 0],
    ],
  ],
  [
    3,
    [
      [0, 0],
      [-0.451, -1.15],
      [0.451, -1.15],
    ],
  ],
])('%i dancers have their places', (count, places) => {
  for (const [place, [x, z]] of places.entries()) {
    const position = getDiscoSeatPosition(place, count);
    expect(position.x).toBeCloseTo(x ?? 0);
    expect(position.z).toBe(z);
  }
});

it('ten of twelve dancers share the front row', () => {
  const row = Array.from({ length: 12 }, (_, place) => getDiscoSeatPosition(place, 12));
  expect(row.filter(({ z }) => z === 0)).toHaveLength(10);
  // Ten dancers at the wanted gap would exceed the widest row, so 3.4 is shared among 9 gaps.
  expect((row[1]?.x ?? 0) - (row[0]?.x ?? 0)).toBeCloseTo(0.378, 3);
});

describe('the camera', () => {
  it('arrives at every shot in its time, one after the other without a jump', () => {
    const director = new CameraDirector();
    const frame = 1 / 60;
    let time = 0;
    // Two rounds, so that the step from the last shot back to the first is covered as well.
    for (const [index, { hold, move, position, timeScale }] of [
      ...discoCameraShots.entries(),
      ...discoCameraShots.entries(),
    ]) {
      expect(director.shotIndex).toBe(index);
      const end = time + (move + hold) / timeScale;
      const before = director.position.clone();
      let nearest = Infinity;
      // The extra second ends the loop if the director never leaves the shot, and the checks below
      // then fail.
      while (director.shotIndex === index && time < end + 1) {
        before.copy(director.position);
        director.step(frame, time, 0);
        time += frame;
        expect(director.position.distanceTo(before)).toBeLessThan(1);
        // Height is left out. With no hits the arrival frame puts the camera right on the shot, so
        // the smallest distance must be almost 0.
        nearest = Math.min(
          nearest,
          Math.hypot(director.position.x - position[0], director.position.z - position[2]),
        );
      }
      expect(nearest).toBeLessThan(0.001);
      // Each of the two phases ends on a whole frame, which makes a shot late by up to about 1/30
      // second.
      expect(Math.abs(time - end)).toBeLessThan(0.15);
    }
  });

  it('comes closer on a beat', () => {
    const [calm, struck] = [new CameraDirector(), new CameraDirector()];
    calm.step(0.1, 1, 0);
    // A step of 0.1 seconds takes over the hit in full, so the camera is 0.024 units closer and
    // the view 0.3 degrees narrower.
    struck.step(0.1, 1, 1);
    expect(struck.position.z).toBeLessThan(calm.position.z);
    expect(struck.fov).toBeLessThan(calm.fov);
  });

  it.each([
    { screen: '390x844', aspect: 390 / 844, count: 6 },
    { screen: '390x844', aspect: 390 / 844, count: 12 },
    { screen: '360x640', aspect: 360 / 640, count: 12 },
  ])(
    'shows each of $count viewers himself most of the time, and sometimes everybody else on $screen',
    ({ aspect, count }) => {
      const frame = 1 / 30;
      // One minute, 1800 frames, which is more than two rounds of the shots.
      const frames = 60 / frame;
      const row = Array.from({ length: count }, (_, place) => getDiscoSeatPosition(place, count).x);
      for (const ownX of row) {
        const director = new CameraDirector();
        const shown = new Map(row.map((x) => [x, 0]));
        for (let index = 0; index < frames; index += 1) {
          director.step(frame, index * frame, 0);
          const { aside, halfWidth } = viewRow(director, aspect, count, ownX);
          for (const [x, times] of shown) {
            // A dancer counts as shown when he is at least 0.2 units inside the edge.
            if (Math.abs(x - director.look.x - aside) < halfWidth - 0.2) shown.set(x, times + 1);
          }
        }
        expect(shown.get(ownX)).toBeGreaterThan(0.8 * frames);
        // Even the dancer shown least must be in view for more than 270 frames, or 9 seconds.
        expect(Math.min(...shown.values())).toBeGreaterThan(0.15 * frames);
      }
    },
  );

  it.each([390 / 844, 375 / 667, 360 / 640])(
    'always shows the whole row of up to six dancers, and the mark of its viewer, on a screen of %f',
    (aspect) => {
      for (const count of [1, 2, 3, 4, 5, 6]) {
        for (let place = 0; place < count; place += 1) {
          const { x, z } = getDiscoSeatPosition(place, count);
          if (z < 0) continue;
          const director = new CameraDirector();
          // 30 seconds, enough for one round of about 26.5 seconds.
          for (let frame = 0; frame < 900; frame += 1) {
            director.step(1 / 30, frame / 30, 0);
            const { aside, halfWidth } = viewRow(director, aspect, count, x);
            expect(Math.abs(x - director.look.x - aside) + 0.42).toBeLessThan(halfWidth);
          }
        }
      }
    },
  );

  it.each(['inOutSine', 'inOutCubic', 'inOutQuint', 'inOutExpo', 'outBack'] as const)(
    '%s leads from the start to the end',
    (easing) => {
      // Times outside 0 to 1 must stay at the ends, also for the easing called outBack.
      expect([-1, 0, 1, 2].map((t) => applyEasing(easing, t))).toEqual(
        [0, 0, 1, 1].map((end) => expect.closeTo(end, 6)),
      );
    },
  );
});

describe('the beats', () => {
  // A byte of 128 is the wave's middle and counts as no sound.
  const silence = new Uint8Array(512).fill(128);
  const wave = (strength: number) =>
    Uint8Array.from({ length: 512 }, (_, i) => 128 + strength * Math.sin(i / 5));
  const bins = (level: number) => new Uint8Array(256).fill(level);

  it('are found at the moment of the kick, and fade until the next one', () => {
    const detector = new BeatDetector();
    const hits = Array.from({ length: 90 }, (_, frame) => {
      // Full at frames 0, 30 and 60, then down to 0 within 10 frames.
      const kick = Math.max(0, 1 - (frame % 30) / 10);
      return detector.read(bins(60 + 100 * kick), wave(8 + 60 * kick)).hit;
    });
    // The kick at frame 0 is left out, as no frame precedes it.
    for (const beat of [30, 60]) {
      expect(hits[beat]).toBeGreaterThan(0.9);
      expect(hits[beat - 1]).toBeLessThan(0.1);
      expect(hits[beat + 8]).toBeLessThan(0.5);
    }
  });

  it('are absent in silence', () => {
    const levels = new BeatDetector().read(bins(0), silence);
    expect(levels).toEqual({ energy: 0, bass: 0, hit: 0 });
  });
});

it('the dance glides onto the beat of the music, and begins with it', () => {
  const clock = new DanceClock();
  // Almost 20 seconds behind is more than half a beat, so the clock jumps to the music.
  clock.step(0.016, 20);
  expect(clock.time).toBe(20);
  // A third of a beat, 0.16 seconds, is below the limit for jumping, so the clock must glide. Its
  // first step is about 0.027 seconds, of which 0.017 is the frame itself.
  let music = 20 + beatSeconds / 3;
  for (let frame = 0; frame < 120; frame += 1) {
    const before = clock.time;
    music += 1 / 60;
    clock.step(1 / 60, music);
    expect(clock.time - before).toBeLessThan(0.04);
  }
  expect(clock.time).toBeCloseTo(music, 2);
});
