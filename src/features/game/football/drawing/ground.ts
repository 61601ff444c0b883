import type { GameObjects, Scene } from 'phaser';
import { footballPitchLayout, footballPitchTextureKey } from '#cosmetics/footballArt.ts';
import { getFootballImage } from '../media.ts';
import { type Box, goalBox, type PitchView } from '../pitchView.ts';
import { footballPitchTextures } from '../skins.ts';
import { depths } from './depths.ts';
import { clearCanvas } from './paint.ts';
import { footballPicture } from './pictures.ts';

const goals = [
  { end: 'top', key: 'football-goal-top' },
  { end: 'bottom', key: 'football-goal-bottom' },
] as const;

/** Texture and size, so that a picture is painted only when one of them has changed. */
const sizeOf = (key: string, { h, w }: Box) => `${key} ${Math.ceil(w)} ${Math.ceil(h)}`;

/** The pitch and the goals, painted in the size in which they are shown: that is sharper and several times faster. */
export class Ground {
  readonly #scene: Scene;
  readonly #pitch: GameObjects.Image;
  readonly #goals: GameObjects.Image[];
  #itemId: string | null = null;
  readonly #painted = new Map<GameObjects.Image, string>();

  constructor(scene: Scene) {
    this.#scene = scene;
    const add = (depth: number) => scene.add.image(0, 0, '__DEFAULT').setOrigin(0).setDepth(depth);
    this.#pitch = add(depths.pitch);
    this.#goals = goals.map(() => add(depths.goal));
  }

  /** Takes the look of an item, if its picture is there. */
  setItem(itemId: string | null) {
    this.#itemId = getFootballImage(footballPitchTextures.get(itemId ?? '') ?? '') && itemId;
  }

  get layout() {
    return footballPitchLayout(this.#itemId);
  }

  place(view: PitchView) {
    const skin = getFootballImage(footballPitchTextures.get(this.#itemId ?? '') ?? '');
    const picture = skin ?? footballPicture('background');
    this.#paint(this.#pitch, footballPitchTextureKey(this.#itemId), picture, view.picture);
    for (const [index, { end, key }] of goals.entries()) {
      const image = this.#goals[index];
      if (image) this.#paint(image, key, footballPicture(`goal-${end}2`), goalBox(view, end));
    }
  }

  #paint(image: GameObjects.Image, key: string, picture: HTMLCanvasElement | null, box: Box) {
    image.setVisible(picture !== null);
    if (!picture) return;
    const size = sizeOf(key, box);
    if (this.#painted.get(image) !== size) {
      this.#painted.set(image, size);
      const canvas = clearCanvas(Math.ceil(box.w), Math.ceil(box.h));
      const context = canvas.getContext('2d');
      if (context) context.imageSmoothingQuality = 'high';
      context?.drawImage(picture, 0, 0, canvas.width, canvas.height);
      image.setTexture('__DEFAULT');
      if (this.#scene.textures.exists(key)) this.#scene.textures.remove(key);
      this.#scene.textures.addCanvas(key, canvas);
      image.setTexture(key);
    }
    image.setPosition(box.x, box.y).setDisplaySize(box.w, box.h);
  }
}
