/*
 * Shows the ball as an image whose canvas texture is repainted as it rolls, above a soft shadow
 * image. On each `draw` the ball's place is read from the table and converted to canvas pixels;
 * `#roll` turns the distance since the previous call into rotation, then both images are moved and
 * sized. The remembered position is the only state kept between calls besides the sphere's own.
 */
import type { GameObjects, Textures } from 'phaser';
import { BallSphereRenderer } from '#board-kit/ball/ballSphere.ts';
import { footballBallRadius } from '#rules/football/pitch.ts';
import { type Point, toCanvas } from '../pitchView.ts';
import type { FootballTable } from '../table.ts';
import { depths } from './depths.ts';
import { paintGlow, paintPlain } from './paint.ts';
import { footballPicture } from './pictures.ts';

const ballTexture = 'football-ball-canvas';
const shadowTexture = 'football-css-shadow';

/** Draws the rolling ball and its shadow. */
export class Ball {
  readonly #table: FootballTable;
  readonly #sphere = new BallSphereRenderer();
  readonly #texture: Textures.CanvasTexture | null;
  readonly #shadow: GameObjects.Image;
  readonly #image: GameObjects.Image;
  /**
   * Canvas position at the previous draw. While it is null, `#roll` measures from the new point
   * itself, so the first draw turns nothing.
   */
  #last: Point | null = null;

  constructor(table: FootballTable) {
    this.#table = table;
    const { scene } = table;
    this.#sphere.setEquirectTexture(footballPicture('ball-texture') ?? paintPlain('#fff'));
    this.#sphere.redraw();
    this.#texture = scene.textures.addCanvas(ballTexture, this.#sphere.canvas);
    scene.textures.addCanvas(
      shadowTexture,
      paintGlow(128, [
        [0, 'rgb(0 0 0)'],
        [0.5, 'rgb(0 0 0 / 0.7)'],
        [1, 'rgb(0 0 0 / 0)'],
      ]),
    );
    this.#shadow = scene.add.image(0, 0, shadowTexture).setAlpha(0.5).setDepth(depths.ballShadow);
    this.#image = scene.add.image(0, 0, ballTexture).setDepth(depths.ball);
  }

  draw() {
    const { playback, view } = this.#table;
    const { x, y } = toCanvas(view, playback.bodies.ball);
    this.#roll({ x, y });
    const size = Math.max(4, 2 * footballBallRadius * view.scaleX);
    this.#image.setPosition(x, y).setDisplaySize(size, size);
    // The fixed 6 CSS pixels keep a soft rim visible around a small ball: with a size of 20 and a
    // unit of 2 the shadow is 18.4 + 12 = 30.4 pixels wide.
    const shadowSize = 0.92 * size + 6 * view.unit;
    this.#shadow.setPosition(x + view.unit, y + 2 * view.unit).setDisplaySize(shadowSize, shadowSize);
  }

  #roll(point: Point) {
    const { scale } = this.#table.view;
    // Dividing by the scale gives pitch units, as the radius passed to `accumulateRoll` is in
    // those.
    const dx = (point.x - (this.#last?.x ?? point.x)) / scale;
    const dy = (point.y - (this.#last?.y ?? point.y)) / scale;
    // Stored even when the roll below is skipped, so after a jump the next draw measures from the
    // new place.
    this.#last = point;
    // A ball that is put elsewhere does not roll there.
    if (Math.hypot(dx, dy) < 5 * footballBallRadius) this.#sphere.accumulateRoll(dx, dy, footballBallRadius);
    if (this.#sphere.redraw()) this.#texture?.refresh();
  }
}
