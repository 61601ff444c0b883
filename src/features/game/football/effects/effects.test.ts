import type { GameObjects, Scene } from 'phaser';
import { expect, it } from 'vitest';
import type { FootballImpactEvent } from '#rules/football/impacts.ts';
import { BallTrail } from './ballTrail.ts';
import { ImpactSparks } from './impactSparks.ts';
import { KickoffShockwave } from './kickoffShockwave.ts';

/** Counts what is filled since the last `clear`. */
class Drawing {
  fills = 0;
  clear() {
    this.fills = 0;
  }
  fillCircle() {
    this.fills += 1;
  }
  /**
   * Takes the method from the prototype; called as `layer.fillPath()`, it still counts on that
   * layer.
   */
  fillPath = this.fillCircle;
  fillTriangle = this.fillCircle;
  /**
   * Returns the layer because the effects chain calls on it.
   */
  setDepth = () => this;
  fillStyle = () => this;
  lineStyle = () => this;
  strokeCircle = () => this;
  beginPath() {}
  moveTo() {}
  lineTo() {}
  closePath() {}
  destroy() {}
}

function drawing() {
  const layer = new Drawing();
  const scene = { add: { graphics: () => layer } } as unknown as Scene;
  return { layer, scene, graphics: layer as unknown as GameObjects.Graphics };
}

/**
 * Stands in for both mappings, so pitch and canvas coordinates are equal here.
 */
const same = (x: number, y: number) => ({ x, y });

const impactOf = (kind: FootballImpactEvent['kind'], impact: number): FootballImpactEvent => ({
  ...{ kind, impact, x: 100, y: 100 },
  ...{ nx: 1, ny: 0 },
});

function playSparks(events: FootballImpactEvent[]) {
  const [above, ground] = [drawing(), drawing()];
  const sparks = new ImpactSparks(above.graphics, ground.graphics);
  sparks.spawnFromEvents(events, same, same, 1);
  let seconds = 0;
  let mostEmbers = 0;
  // The limit of 5 seconds ends the loop even if a burst never dies; the duration check then
  // fails.
  while (sparks.active && seconds < 5) {
    sparks.update(0.02);
    seconds += 0.02;
    mostEmbers = Math.max(mostEmbers, ground.layer.fills);
  }
  return { seconds, mostEmbers, leftOver: above.layer.fills + ground.layer.fills };
}

// The third value is the shortest duration in seconds. A ball at a wall makes a soft burst of
// exactly 0.26 seconds without embers, while discs leave embers that make the burst last longer.
it.each([
  ['the ball at a wall', [impactOf('bounce', 900)], 0.26, false],
  ['a hard clack of two discs', [impactOf('clack', 900)], 1, true],
  [
    'a disc that grinds along a wall',
    [{ ...impactOf('bounce', 500), slideSpeed: 900, discWall: true }],
    1,
    true,
  ],
])('%s throws sparks that vanish completely', (_what, events, shortest, hasEmbers) => {
  const { seconds, mostEmbers, leftOver } = playSparks(events);
  expect(seconds).toBeGreaterThanOrEqual(shortest);
  expect(seconds).toBeLessThan(1.8);
  expect(mostEmbers > 0).toBe(hasEmbers);
  expect(leftOver).toBe(0);
});

it('shows only the strongest of several soft impacts', () => {
  const flashes = (events: FootballImpactEvent[]) => {
    const { graphics, layer } = drawing();
    const sparks = new ImpactSparks(graphics);
    sparks.spawnFromEvents(events, same, same, 1);
    // After so short a time no spark has landed, so each still adds one fill. The number of sparks
    // depends on the impact and not on chance, which lets the counts be compared exactly.
    sparks.update(0.001);
    return layer.fills;
  };
  const single = flashes([impactOf('post', 900)]);
  expect(flashes([impactOf('post', 50), impactOf('post', 900), impactOf('post', 50)])).toBe(single);
  // The strongest impact is chosen per kind, so a post and a bounce give two bursts.
  expect(flashes([impactOf('post', 900), impactOf('bounce', 900)])).toBeGreaterThan(single);
});

it('draws a trail only behind a fast ball that rolls', () => {
  const { scene, layer } = drawing();
  const trail = new BallTrail(scene);
  const roll = (speed: number, from: number) => {
    // Steps of 10 are above the 3.5 that separates two points and below the 80 that counts as a
    // jump.
    for (let x = from; x < from + 60; x += 10) trail.feed(x, 0, 9, speed);
    trail.update(0.01);
    return layer.fills;
  };
  expect(roll(40, 0)).toBe(0);
  expect(roll(400, 60)).toBeGreaterThan(0);
  // The last place was 110, so this is a jump and must empty the trail.
  trail.feed(600, 0, 9, 400);
  trail.update(0.01);
  expect(layer.fills).toBe(0);
  expect(roll(400, 610)).toBeGreaterThan(0);
  // The points are already 0.01 seconds old, so this takes them past their lifetime.
  trail.update(0.22);
  expect(layer.fills).toBe(0);
});

it('pushes each body once from the goal into the pitch', () => {
  const { scene } = drawing();
  const wave = new KickoffShockwave(scene);
  const disc = (id: string, x: number, y: number) => ({
    id,
    side: 'home' as const,
    num: 1,
    x,
    y,
    vx: 0,
    vy: 0,
  });
  const discs = [disc('line', 210, 0), disc('near', 150, 60), disc('far', 210, 420)];
  const ball = { x: 230, y: -20, vx: 0, vy: 0 };
  wave.start('home');
  let topSpeed = 0;
  let pushes = 0;
  while (wave.update(1 / 60, discs, ball, same, 1)) {
    const speed = discs[1]!.vy;
    // Damping and walls only reduce the speed, so a new top speed means another push.
    if (speed > topSpeed) pushes += 1;
    topSpeed = Math.max(topSpeed, speed);
  }
  expect(pushes).toBe(1);
  expect(discs[0]!.y).toBeGreaterThan(40);
  expect(ball.y).toBeGreaterThan(40);
  expect(discs[2]).toMatchObject({ x: 210, y: 420 });
  expect(wave.isActive).toBe(false);
});
