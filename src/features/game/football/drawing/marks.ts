/*
 * Draws pulsing rings around the viewer's discs while shooting is allowed, and a power arc, an
 * arrow and a reach circle for the disc being pulled. `draw` places rings from a reusable pool and
 * hides the rest, then `#drawPull` looks up the pulled disc and lets `#paintArrow` repaint the
 * arrow's canvas. Pull, power and armed state are read from the aim on every draw and never
 * changed here.
 */
import type { GameObjects, Textures } from 'phaser';
import type { FootballDisc } from '#rules/football/football.ts';
import { footballDiscRadius } from '#rules/football/pitch.ts';
import type { Aim } from '../aim/aim.ts';
import { toCanvas } from '../pitchView.ts';
import type { FootballTable } from '../table.ts';
import { depths } from './depths.ts';
import { discLift } from './discs.ts';
import { clearCanvas, paintGlow } from './paint.ts';

const ringTexture = 'football-ring';
/** Radius of the ring in its texture, as a fraction of the texture's width. */
const ringRadius = 0.4;
const reachTexture = 'football-reach';
const arrowTexture = 'football-arrow';

/**
 * Three colours twice, closed by the first. Both halves look the same, so moving the gradient by
 * half its length gives the same picture and the loop has no seam.
 */
const arrowColors = ['#38e8ff', '#6587ff', '#c36bff', '#38e8ff', '#6587ff', '#c36bff', '#38e8ff'];
/** Milliseconds in which the colours run once along the arrow. */
const arrowCycle = 900;

/** The arrow's tip from the disc's centre at full power and its space to the canvas's edge, in CSS pixels. */
const tipDistance = (power: number) => 26 + 55 * power;
const arrowMargin = 12;

/** Rings around the discs that can be shot, and the aim of the one that is pulled. */
export class Marks {
  readonly #table: FootballTable;
  readonly #aim: Aim;
  /**
   * Grows when more discs are marked than before and is never shortened; surplus rings are only
   * hidden.
   */
  readonly #rings: GameObjects.Image[] = [];
  /** Shows how far the arrow reaches. */
  readonly #reach: GameObjects.Image;
  readonly #arrow: GameObjects.Image;
  readonly #arrowCanvas: Textures.CanvasTexture | null;

  constructor(table: FootballTable, aim: Aim) {
    this.#table = table;
    this.#aim = aim;
    const { scene } = table;
    // The stops are fractions of half the texture's width. The bright band from 0.78 to 0.835 is
    // thus 0.39 to 0.42 of the full width, which `ringRadius` has to match.
    scene.textures.addCanvas(
      ringTexture,
      paintGlow(256, [
        [0.62, 'rgb(10 50 90 / 0)'],
        [0.75, 'rgb(10 50 90 / 0.45)'],
        [0.78, 'rgb(120 220 255)'],
        [0.835, 'rgb(120 220 255)'],
        [0.865, 'rgb(10 50 90 / 0.45)'],
        [1, 'rgb(10 50 90 / 0)'],
      ]),
    );
    scene.textures.addCanvas(
      reachTexture,
      paintGlow(256, [
        [0, 'rgb(255 255 255 / 0.7)'],
        [0.9, 'rgb(255 255 255 / 0.8)'],
        [0.965, 'rgb(255 255 255)'],
        [0.98, 'rgb(255 255 255)'],
        [1, 'rgb(255 255 255 / 0)'],
      ]),
    );
    this.#reach = scene.add.image(0, 0, reachTexture).setDepth(depths.marks);
    // The size is provisional: `#paintArrow` sets the real one, which depends on the view.
    this.#arrowCanvas = scene.textures.addCanvas(arrowTexture, clearCanvas(4, 4));
    this.#arrow = scene.add.image(0, 0, arrowTexture).setDepth(depths.arrow);
  }

  draw(canShoot: boolean) {
    const { playback } = this.#table;
    // The pulled disc gets no ring, as the arc and arrow are drawn around it. Without a pull its
    // number is undefined and excludes nothing.
    const isMarked = ({ num, side }: FootballDisc) =>
      canShoot && side === playback.mySide && num !== this.#aim.pull?.discNum;
    const marked = playback.bodies.discs.filter(isMarked);
    for (const [index, disc] of marked.entries()) this.#placeRing(this.#ringAt(index), disc);
    for (const ring of this.#rings.slice(marked.length)) ring.setVisible(false);
    this.#drawPull();
  }

  /**
   * Rings belong to an index, not to a disc, and may change discs between draws. `#placeRing`
   * therefore sets position, size, alpha and visibility each time.
   */
  #ringAt(index: number): GameObjects.Image {
    const ring = this.#rings[index] ?? this.#table.scene.add.image(0, 0, ringTexture).setDepth(depths.marks);
    this.#rings[index] = ring;
    return ring;
  }

  /** Centre of the disc's picture. */
  #centreOf(disc: FootballDisc) {
    const { view } = this.#table;
    const { x, y } = toCanvas(view, disc);
    return { x, y: y - (discLift - 3) * view.unit };
  }

  /** Of a disc, in canvas pixels. */
  get #radius() {
    return footballDiscRadius * this.#table.view.scaleX;
  }

  #placeRing(ring: GameObjects.Image, disc: FootballDisc) {
    const { scene, view } = this.#table;
    const { x, y } = this.#centreOf(disc);
    // Swings between 0 and 1 once in 2π * 420 milliseconds, about 2.6 seconds.
    const pulse = 0.5 + 0.5 * Math.sin(scene.time.now / 420);
    // Works back from the wanted ring radius to the width of the whole texture: a disc radius of
    // 20 with a unit of 1 and no pulse gives 24 / 0.4 = 60 pixels.
    const size = (this.#radius + (4 + 3 * pulse) * view.unit) / ringRadius;
    ring.setPosition(x, y).setDisplaySize(size, size);
    ring.setAlpha(0.35 + 0.55 * pulse).setVisible(true);
  }

  #drawPull() {
    const { playback, view } = this.#table;
    const { isArmed, power, pull } = this.#aim;
    // Undefined when nothing is pulled or the disc is no longer there; both images are then hidden
    // and nothing is painted.
    const disc = playback.bodies.discs.find(
      ({ num, side }) => side === playback.mySide && num === pull?.discNum,
    );
    this.#reach.setVisible(disc !== undefined);
    this.#arrow.setVisible(disc !== undefined);
    if (!disc) return;
    const { x, y } = this.#centreOf(disc);
    const reach = 2 * (this.#radius + (tipDistance(power) + 4) * view.unit);
    this.#reach.setPosition(x, y).setDisplaySize(reach, reach);
    // A tint multiplies the texture's colours, and the texture is white so that it takes on
    // exactly this one.
    this.#reach.setTint(isArmed ? 0x04140a : 0xff3030).setAlpha(0.3 + 0.1 * power);
    this.#paintArrow();
    this.#arrow.setPosition(x, y);
  }

  /** The whole aim is painted on a canvas: its edges are smooth at every angle. */
  #paintArrow() {
    const texture = this.#arrowCanvas;
    const { isArmed, power, pull } = this.#aim;
    if (!texture || !pull) return;
    const { unit } = this.#table.view;
    const radius = this.#radius / unit;
    // Measured for full power, so the canvas keeps its size while the pull changes. With a radius
    // of 20 and a unit of 1 it is 2 * (20 + 81 + 12) = 226 pixels wide.
    const size = Math.ceil(2 * (radius + tipDistance(1) + arrowMargin) * unit);
    if (texture.width !== size) {
      texture.setSize(size, size);
      // Setting the texture again makes the image adopt the new size.
      this.#arrow.setTexture(arrowTexture);
    }
    const { context } = texture;
    context.clearRect(0, 0, size, size);
    context.save();
    context.translate(size / 2, size / 2);
    // From here on lengths are CSS pixels, which is why the radius was divided by the unit.
    context.scale(unit, unit);
    context.lineCap = 'round';

    context.beginPath();
    // Starts at the top and runs clockwise: a power of 0.25 ends at the right, at angle 0.
    context.arc(0, 0, radius + 8, -Math.PI / 2, -Math.PI / 2 + 2 * Math.PI * power);
    // The hue goes from green at 120 to red at 10; half power gives 65, a yellow.
    context.strokeStyle = `hsl(${120 - 110 * power} 90% 58%)`;
    context.lineWidth = 4;
    context.stroke();

    // `pull.length` is in canvas pixels, unlike the lengths drawn here, hence the factor. For a
    // shorter pull only the arc is shown, as its direction would jitter.
    if (pull.length > 4 * unit) {
      context.rotate(pull.aimAngle);
      context.globalAlpha = isArmed ? 1 : 0.45;
      drawArrow(context, radius + 14, radius + tipDistance(power), isArmed);
    }
    context.restore();
    texture.refresh();
  }
}

/** Along the x axis. */
function drawArrow(context: CanvasRenderingContext2D, start: number, tip: number, isArmed: boolean) {
  // The head takes 14 pixels, but the neck never lies before the start. At zero power the tip is
  // only 12 pixels beyond the start, so the shaft has no length.
  const neck = Math.max(start, tip - 14);
  const length = neck - start;
  // Runs from 0 to 1 and slides the gradient, twice as long as the shaft, by one shaft length. At
  // 0 the shaft shows the second half of the colours, near 1 the first, and these are equal.
  const phase = (performance.now() / arrowCycle) % 1;
  // Two cycles of colours, of which one is always on the arrow.
  const colors = context.createLinearGradient(neck - (2 - phase) * length, 0, neck + phase * length, 0);
  for (const [index, color] of arrowColors.entries()) {
    // An arrow that is not armed gets the same red at every stop, so no movement is seen.
    colors.addColorStop(index / (arrowColors.length - 1), isArmed ? color : '#ff6b6b');
  }
  context.shadowColor = 'rgb(4 20 44 / 0.55)';
  context.shadowBlur = 6;
  context.strokeStyle = colors;
  context.lineWidth = 7;
  context.beginPath();
  context.moveTo(start, 0);
  context.lineTo(neck, 0);
  context.stroke();

  // Without this the head would cast its shadow onto the shaft.
  context.shadowColor = 'transparent';
  context.fillStyle = isArmed ? '#91f4ff' : '#ff8a8a';
  context.strokeStyle = context.fillStyle;
  context.lineWidth = 3;
  context.lineJoin = 'round';
  context.beginPath();
  context.moveTo(tip, 0);
  // One pixel behind the neck, so that head and shaft overlap without a gap.
  context.lineTo(neck - 1, -8);
  context.lineTo(neck - 1, 8);
  context.closePath();
  context.fill();
  context.stroke();
}
