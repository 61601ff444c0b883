/*
 * Plays a sprite sheet animation once in front of the goal that was scored in. `loadTexture` has
 * to register the sheet before `spawn` can show anything; `spawn` creates the shared animation
 * itself when it is missing. A sprite leaves the list when its animation completes, when newer
 * ones crowd it out, or on `destroy`.
 */
import type { GameObjects, Scene } from 'phaser';
import { goalExplosionSpriteConfig } from '#board-kit/effects/goalExplosion.ts';
import type { FootballSide } from '#rules/football/football.ts';
import { footballGoalWidth, footballPitchHeight, footballPitchWidth } from '#rules/football/pitch.ts';
import type { Point } from '../pitchView.ts';

const textureKey = 'football-goal-fx';
const animationKey = 'football-goal-fx-play';
const mostSprites = 4;
/** Distance from the goal line in pitch units. */
const inset = 22;
const { frameCount, frameRate, frameSize, goalWidthRatio } = goalExplosionSpriteConfig;
const frameConfig = { frameWidth: frameSize, frameHeight: frameSize };

/** An explosion of light and confetti in front of the goal. */
export class GoalBurst {
  private readonly scene: Scene;
  private readonly depth: number;
  private sprites: GameObjects.Sprite[] = [];

  constructor(scene: Scene, depth = 40) {
    this.scene = scene;
    this.depth = depth;
  }

  /** Returns whether the sprite sheet is there. */
  static loadTexture({ textures }: Scene, image: HTMLImageElement | HTMLCanvasElement): boolean {
    if (textures.exists(textureKey)) return true;
    if (image instanceof HTMLImageElement)
      return textures.addSpriteSheet(textureKey, image, frameConfig) !== null;
    // A canvas is registered as one whole picture, so its frames are cut by hand below. The copy
    // keeps the texture apart from later drawing on the caller's canvas.
    const copy = document.createElement('canvas');
    copy.width = image.width;
    copy.height = image.height;
    copy.getContext('2d')?.drawImage(image, 0, 0);
    const texture = textures.addCanvas(textureKey, copy);
    if (!texture) return false;
    const columns = Math.floor(copy.width / frameSize);
    for (let frame = 0; frame < frameCount; frame += 1) {
      const x = (frame % columns) * frameSize;
      // Frames are numbered row by row from 0, as the animation expects: with 4 columns, frame 6
      // lies in column 2 of row 1.
      texture.add(frame, 0, x, Math.floor(frame / columns) * frameSize, frameSize, frameSize);
    }
    return true;
  }

  static ensureAnim({ anims, textures }: Scene) {
    // Without the sheet no animation is created, so a later call can still make it once the sheet
    // is loaded.
    if (anims.exists(animationKey) || !textures.exists(textureKey)) return;
    anims.create({
      key: animationKey,
      frames: anims.generateFrameNumbers(textureKey, { start: 0, end: frameCount - 1 }),
      frameRate,
      hideOnComplete: true,
    });
  }

  /** `toPoint` leads from the pitch to the canvas. */
  spawn(scoredSide: FootballSide, toPoint: (x: number, y: number) => Point, pixelScale: number) {
    GoalBurst.ensureAnim(this.scene);
    if (!this.scene.anims.exists(animationKey)) return;
    const middle = footballPitchWidth / 2;
    // The goal of `home` lies at y = 0 on the pitch, so its explosion sits at 22, and the other
    // one 22 short of the far end.
    const { x, y } = toPoint(middle, scoredSide === 'home' ? inset : footballPitchHeight - inset);
    const size = footballGoalWidth * goalWidthRatio * Math.max(0.75, pixelScale);
    // The flip compares canvas positions, not sides, so it stays right when `toPoint` turns the
    // pitch around.
    const sprite = this.scene.add
      .sprite(x, y, textureKey, 0)
      .setDepth(this.depth)
      .setDisplaySize(size, size)
      .setFlipY(y < toPoint(middle, footballPitchHeight / 2).y);
    sprite.once('animationcomplete', () => {
      this.sprites = this.sprites.filter((other) => other !== sprite);
      sprite.destroy();
    });
    sprite.play(animationKey);
    this.sprites.push(sprite);
    // A fifth sprite removes the oldest, even in the middle of its animation.
    if (this.sprites.length > mostSprites) this.sprites.shift()?.destroy();
  }

  destroy() {
    for (const sprite of this.sprites) sprite.destroy();
    this.sprites = [];
  }
}
