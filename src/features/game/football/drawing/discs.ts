/*
 * Draws each disc as a stack of four images: shadow, glow, body and a face that can be turned.
 * `draw` fetches the art of both sides, places every disc, advances its spin and finally removes
 * the images of discs that are gone. Images and spin speeds are kept in two maps under the disc's
 * id, so they survive from one draw to the next.
 */
import type { GameObjects } from 'phaser';
import type { FootballDisc, FootballSide } from '#rules/football/football.ts';
import { footballDiscDrawRadius } from '#rules/football/pitch.ts';
import { toCanvas } from '../pitchView.ts';
import type { FootballTable } from '../table.ts';
import { depths } from './depths.ts';
import { type DiscArt, discFace, makeDiscArt } from './discArt.ts';
import { discPicture, hasDuplicateDiscSkins } from './pictures.ts';

/** Width of a disc's picture in units of `footballDiscDrawRadius`. */
const pictureWidth = 2.35;
/** CSS pixels by which a disc is drawn above its position: it is seen slightly from the front. */
export const discLift = 8;
/** Part of the spin lost per second, as an exponent. */
const spinDamping = 2.4;
/**
 * Radians per second. Exponential damping never reaches zero, so below this speed the entry is
 * dropped.
 */
const slowestSpin = 0.025;

interface DiscVisual {
  shadow: GameObjects.Image;
  glow: GameObjects.Image;
  body: GameObjects.Image;
  face: GameObjects.Image;
}

/** Draws the discs with their shadows. */
export class Discs {
  readonly #table: FootballTable;
  readonly #sprites = new Map<string, DiscVisual>();
  /** Radians per second by disc id. */
  readonly #spins = new Map<string, number>();

  constructor(table: FootballTable) {
    this.#table = table;
  }

  /**
   * Changes add up, so opposite spins cancel. The disc needs no images yet: `#turn` leaves the
   * speed untouched until there is a face.
   */
  spin(discId: string, change: number) {
    this.#spins.set(discId, (this.#spins.get(discId) ?? 0) + change);
  }

  /**
   * Clears the speeds only; a face that has turned keeps its angle.
   */
  stopSpins() {
    this.#spins.clear();
  }

  draw(seconds: number) {
    const { playback } = this.#table;
    const art = { home: this.#artOf('home'), away: this.#artOf('away') };
    const hasGlow = playback.state !== null && hasDuplicateDiscSkins(playback.state);
    const { discs } = playback.bodies;
    for (const disc of discs) {
      // Must come before `#turn`, as it creates the images on first use. The glow marks only the
      // other side's discs, and only when both sides wear the same skin.
      this.#place(disc, art[disc.side], hasGlow && disc.side !== playback.mySide);
      this.#turn(disc.id, seconds);
    }
    // A Map allows deleting the current entry while it is being iterated.
    for (const [id, sprites] of this.#sprites) {
      if (discs.some((disc) => disc.id === id)) continue;
      for (const sprite of Object.values(sprites)) sprite.destroy();
      this.#sprites.delete(id);
    }
  }

  #artOf(side: FootballSide): DiscArt | null {
    const { playback, scene, view } = this.#table;
    if (!playback.state) return null;
    const { name, picture } = discPicture(playback.state, side, side === playback.mySide);
    const size = pictureWidth * footballDiscDrawRadius * view.scaleX;
    // Runs for both sides on each draw; `makeDiscArt` returns early when the textures of this name
    // and size exist.
    return makeDiscArt(scene, name, picture, size);
  }

  #spritesOf(id: string): DiscVisual {
    const known = this.#sprites.get(id);
    if (known) return known;
    const add = (depth: number) => this.#table.scene.add.image(0, 0, '__DEFAULT').setDepth(depth);
    // Images of equal depth are drawn in the order in which they were added, so the glow lies over
    // the shadow and the face over the body.
    const sprites = {
      shadow: add(depths.discShadow),
      glow: add(depths.discShadow),
      body: add(depths.disc),
      face: add(depths.disc),
    };
    this.#sprites.set(id, sprites);
    return sprites;
  }

  #place(disc: FootballDisc, art: DiscArt | null, hasGlow: boolean) {
    if (!art) return;
    const { view } = this.#table;
    const { body, face, glow, shadow } = this.#spritesOf(disc.id);
    const { x, y } = toCanvas(view, disc);
    // The centre of the round top is drawn above the disc's position.
    const topY = y - discLift * view.unit + (discFace.y - 0.42) * art.height;
    // The picture's centre is lower than that of its round top: with a height of 222 the body is
    // placed 0.5 * 222 - 100 = 11 pixels below `topY`.
    const bodyY = topY + (0.5 - discFace.y) * art.height;
    // All four keys come from the same art, so comparing the body's is enough. The placeholder's
    // key differs, which makes the first call set every texture.
    if (body.texture.key !== art.body) {
      body.setTexture(art.body);
      shadow.setTexture(art.shadow);
      glow.setTexture(art.glow);
      face.setTexture(art.face).setRotation(0);
    }
    // Discs nearer to the viewer cover those behind them.
    const depth = depths.disc + y / view.h;
    body.setPosition(x, bodyY).setDepth(depth);
    shadow.setPosition(x, bodyY);
    glow.setPosition(x, bodyY).setVisible(hasGlow);
    // An unturned face would only repeat what the body shows, so it stays hidden until its
    // rotation leaves zero.
    face
      .setPosition(x, topY)
      .setDepth(depth)
      .setVisible(face.rotation !== 0);
  }

  #turn(id: string, seconds: number) {
    const speed = this.#spins.get(id);
    const face = this.#sprites.get(id)?.face;
    if (!speed || !face) return;
    const slower = speed * Math.exp(-spinDamping * seconds);
    // The exact angle covered while the speed decays, so the result does not depend on the frame
    // rate. From 10 radians per second, 0.1 seconds leave about 7.87 and turn the face by 2.13 /
    // 2.4 = 0.89 radians.
    face.rotation += (speed - slower) / spinDamping;
    if (Math.abs(slower) < slowestSpin) this.#spins.delete(id);
    else this.#spins.set(id, slower);
  }
}
