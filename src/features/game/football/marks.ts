/*
 * Draws the viewer's shooting aids on three graphics layers, which are cleared and filled again on
 * each draw. Discs that can be shot get a pulsing ring; the one being pulled gets a shaded circle,
 * a power arc and an arrow instead. Positions come from the table's playback and view, the pull
 * from the aim, so nothing about the shot is stored here.
 */
import { Display, type GameObjects } from 'phaser';
import type { FootballDisc } from '#runtime/rules/football/football.ts';
import { footballDiscRadius } from '#runtime/rules/football/pitch.ts';
import type { Aim } from './aim.ts';
import { depths } from './depths.ts';
import { discLift } from './discs.ts';
import { toCanvas } from './pitchView.ts';
import type { FootballTable } from './table.ts';

/**
 * The last colour repeats the first, so the pattern joins without a seam when it wraps.
 */
const arrowColors = [0x38e8ff, 0x6587ff, 0xc36bff, 0x38e8ff].map((color) =>
  Display.Color.IntegerToColor(color),
);
const arrowParts = 20;
/** Milliseconds in which the colours run once along the arrow. */
const arrowCycle = 900;

/**
 * Four colours make three stretches. For part 0.5 the place is 1.5, so the result lies halfway
 * between the second and third colour. The part must not be negative: the index would be -1 and
 * the arrow white.
 */
function arrowColorAt(part: number): number {
  const place = (part % 1) * (arrowColors.length - 1);
  const index = Math.floor(place);
  const [from, to] = [arrowColors[index], arrowColors[index + 1]];
  if (!from || !to) return 0xffffff;
  const { r, g, b } = Display.Color.Interpolate.ColorWithColor(from, to, 1, place - index);
  return Display.Color.GetColor(r, g, b);
}

/** Rings around discs that can be shot, and the aim of the one that is pulled. */
export class Marks {
  readonly #table: FootballTable;
  readonly #aim: Aim;
  readonly #rings: GameObjects.Graphics;
  readonly #power: GameObjects.Graphics;
  readonly #arrow: GameObjects.Graphics;

  constructor(table: FootballTable, aim: Aim) {
    this.#table = table;
    this.#aim = aim;
    this.#rings = table.scene.add.graphics().setDepth(depths.marks);
    this.#power = table.scene.add.graphics().setDepth(depths.power);
    this.#arrow = table.scene.add.graphics().setDepth(depths.arrow);
  }

  draw(canShoot: boolean) {
    // Clearing comes before the check, otherwise the old marks would stay visible once the viewer
    // can no longer shoot.
    for (const layer of [this.#rings, this.#power, this.#arrow]) layer.clear();
    if (!canShoot) return;
    const { playback } = this.#table;
    for (const disc of playback.bodies.discs) {
      if (disc.side !== playback.mySide) continue;
      // Without a pull the right side is undefined, which equals no disc number, so each own disc
      // gets a ring.
      if (disc.num !== this.#aim.pull?.discNum) this.#drawRing(disc);
      else this.#drawPull(disc);
    }
  }

  /** Centre of the disc's picture. */
  #centreOf(disc: FootballDisc) {
    // The view is read at each use, as a resize puts a new one into the table.
    const { view } = this.#table;
    const { x, y } = toCanvas(view, disc);
    return { x, y: y - (discLift - 3) * view.unit };
  }

  get #radius() {
    return footballDiscRadius * this.#table.view.scaleX;
  }

  #drawRing(disc: FootballDisc) {
    const { scene, view } = this.#table;
    const { x, y } = this.#centreOf(disc);
    // Runs between 0 and 1, once in about 2.6 seconds (2π × 420 ms). The line is then 2.5 to 4
    // units wide.
    const pulse = 0.5 + 0.5 * Math.sin(scene.time.now / 420);
    this.#rings.lineStyle((2.5 + 1.5 * pulse) * view.unit, 0x78dcff, 0.25 + 0.55 * pulse);
    this.#rings.strokeCircle(x, y, this.#radius + (4 + 3 * pulse) * view.unit);
  }

  #drawPull(disc: FootballDisc) {
    const { unit } = this.#table.view;
    const { isArmed, power, pull } = this.#aim;
    if (!pull) return;
    const { x, y } = this.#centreOf(disc);
    // Distance from the disc's centre to the arrow's point: the radius plus 26 units at power 0
    // and plus 81 at power 1.
    const tip = this.#radius + (26 + 55 * power) * unit;
    this.#rings.fillStyle(isArmed ? 0x000000 : 0xff3030, 0.24 + 0.1 * power);
    this.#rings.fillCircle(x, y, tip + 4 * unit);

    // The hue goes from 120 (green) at no power through 65 (yellow) at half to 10 (red) at full
    // power.
    const color = Display.Color.HSLToColor((120 - 110 * power) / 360, 0.9, 0.58).color;
    const top = -Math.PI / 2;
    this.#power.lineStyle(4 * unit, color, 1);
    this.#power.beginPath();
    // Starts at the top and runs clockwise: power 0.25 fills a quarter of the circle.
    this.#power.arc(x, y, this.#radius + 8 * unit, top, top + power * 2 * Math.PI);
    this.#power.strokePath();
    if (pull.length > 4 * unit) this.#drawArrow(x, y, pull.aimAngle, tip, isArmed);
  }

  #drawArrow(x: number, y: number, angle: number, tip: number, isArmed: boolean) {
    const { unit } = this.#table.view;
    const arrow = this.#arrow;
    const [cos, sin] = [Math.cos(angle), Math.sin(angle)];
    const start = this.#radius + 4 * unit;
    const end = tip - 14 * unit;
    // Turns a distance along the arrow and one across it into a canvas point. At angle 0, "along"
    // points right and "aside" down.
    const at = (along: number, aside = 0) => ({
      x: x + along * cos - aside * sin,
      y: y + along * sin + aside * cos,
    });
    const phase = (Date.now() / arrowCycle) % 1;
    for (let part = 0; part < arrowParts; part += 1) {
      const from = at(start + ((end - start) * part) / arrowParts);
      const to = at(start + ((end - start) * (part + 1)) / arrowParts);
      // Subtracting the phase moves the colours towards the tip; adding 1 keeps the part above
      // zero for arrowColorAt.
      const color = isArmed ? arrowColorAt(part / arrowParts + 1 - phase) : 0xff6b6b;
      arrow.lineStyle(7 * unit, color, isArmed ? 0.95 : 0.28);
      arrow.lineBetween(from.x, from.y, to.x, to.y);
    }
    const [left, right, point] = [at(end, -9 * unit), at(end, 9 * unit), at(tip)];
    arrow.fillStyle(isArmed ? 0x91f4ff : 0xff8a8a, isArmed ? 0.98 : 0.3);
    arrow.fillTriangle(left.x, left.y, right.x, right.y, point.x, point.y);
  }
}
