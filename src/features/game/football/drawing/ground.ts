import type { GameObjects, Scene } from 'phaser';
import { footballPitchLayout } from '#cosmetics/footballArt.ts';
import { getFootballImage } from '../media.ts';
import { type Box, goalBox, type PitchView } from '../pitchView.ts';
import { footballPitchTextures } from '../skins.ts';
import { depths } from './depths.ts';
import { clearCanvas } from './paint.ts';
import { footballPicture } from './pictures.ts';

const goalEnds = ['top', 'bottom'] as const;

/** A copy of a picture in exactly the size in which it is shown, which is sharper and faster than scaling each frame. */
function scaled(picture: HTMLCanvasElement, width: number, height: number): HTMLCanvasElement {
  const canvas = clearCanvas(Math.ceil(width), Math.ceil(height));
  const context = canvas.getContext('2d');
  if (context) context.imageSmoothingQuality = 'high';
  context?.drawImage(picture, 0, 0, canvas.width, canvas.height);
  return canvas;
}

/**
 * The pitch and the goals. The pitch is an element behind Phaser's canvas: drawn by Phaser it would cost more than
 * everything else together.
 */
export class Ground {
  readonly #scene: Scene;
  /** As large as Phaser's canvas, and moved like its camera. */
  readonly #layer = document.createElement('div');
  readonly #goals: GameObjects.Image[];
  #itemId: string | null = null;
  /** What is painted, and in which size. */
  #painted = '';

  constructor(scene: Scene) {
    this.#scene = scene;
    this.#layer.className = 'football-pitch';
    scene.game.canvas.before(this.#layer);
    this.#goals = goalEnds.map(() => scene.add.image(0, 0, '__DEFAULT').setOrigin(0).setDepth(depths.goal));
  }

  /** Takes the look of an item, if its picture is there. */
  setItem(itemId: string | null) {
    this.#itemId = getFootballImage(footballPitchTextures.get(itemId ?? '') ?? '') && itemId;
  }

  get layout() {
    return footballPitchLayout(this.#itemId);
  }

  place(view: PitchView) {
    const { picture, unit, w } = view;
    const size = `${this.#itemId} ${w}`;
    if (size !== this.#painted) {
      this.#painted = size;
      this.#paintPitch(view);
      for (const [index, end] of goalEnds.entries()) this.#paintGoal(index, end, goalBox(view, end));
    }
    this.#layer.style.setProperty('--top', `${picture.y / unit}px`);
    for (const [index, end] of goalEnds.entries()) {
      const { x, y } = goalBox(view, end);
      this.#goals[index]?.setPosition(x, y);
    }
  }

  /** Shows the part of the pitch that Phaser's camera sees. */
  follow({ h, unit, w }: PitchView) {
    const { scrollX, scrollY, zoom } = this.#scene.cameras.main;
    const shift = (scroll: number, length: number) => (length / 2 - (scroll + length / 2) * zoom) / unit;
    const transform =
      zoom === 1 ? '' : `translate(${shift(scrollX, w)}px, ${shift(scrollY, h)}px) scale(${zoom})`;
    if (this.#layer.style.transform !== transform) this.#layer.style.transform = transform;
  }

  destroy() {
    this.#layer.remove();
  }

  #paintPitch({ picture, unit }: PitchView) {
    const skin = getFootballImage(footballPitchTextures.get(this.#itemId ?? '') ?? '');
    const source = skin ?? footballPicture('background');
    // The pitch is shown with all pixels of the screen, whatever the quality of the rest.
    const factor = devicePixelRatio / unit;
    this.#layer.replaceChildren(...(source ? [scaled(source, picture.w * factor, picture.h * factor)] : []));
  }

  #paintGoal(index: number, end: (typeof goalEnds)[number], { h, w }: Box) {
    const image = this.#goals[index];
    const source = footballPicture(`goal-${end}2`);
    image?.setVisible(source !== null);
    if (!image || !source) return;
    const { textures } = this.#scene;
    const key = `football-goal-${end}`;
    image.setTexture('__DEFAULT');
    if (textures.exists(key)) textures.remove(key);
    textures.addCanvas(key, scaled(source, w, h));
    image.setTexture(key);
  }
}
