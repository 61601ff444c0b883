import type { Scene } from 'phaser';
import { footballPitchLayout, footballPitchTextureKey } from '#cosmetics/footballArt.ts';
import type { FootballSide, FootballState } from '#runtime/rules/football/football.ts';
import { footballAssetUrls, getFootballImage } from './media.ts';
import { paintPlainDisc } from './paint.ts';
import { footballDiscTextures, footballPitchTextures } from './skins.ts';

/** Decoded picture of the football pack; null when it could not be loaded. */
export const footballPicture = (name: string) =>
  getFootballImage(footballAssetUrls[`./download/images/${name}.png`] ?? '');

/** Adds the picture as a texture; false without a picture. */
export function addPicture({ textures }: Scene, key: string, picture: HTMLCanvasElement | null): boolean {
  if (!textures.exists(key) && picture) textures.addCanvas(key, picture);
  return textures.exists(key);
}

/** Adds the pitch of an item; the default one when its picture is missing. */
export function addPitch(scene: Scene, itemId: string | null) {
  const skin = itemId ? getFootballImage(footballPitchTextures.get(itemId) ?? '') : null;
  const shownId = itemId && addPicture(scene, footballPitchTextureKey(itemId), skin) ? itemId : null;
  const texture = footballPitchTextureKey(shownId);
  if (!shownId) addPicture(scene, texture, footballPicture('background'));
  return { texture, layout: footballPitchLayout(shownId) };
}

const plainDiscs = {
  blue: paintPlainDisc('#3d8bff', '#1f57b8'),
  red: paintPlainDisc('#ff5252', '#b02a2a'),
};

/** The picture of a side's discs. Without a skin the viewer's own discs are blue. */
export function discPicture({ players }: FootballState, side: FootballSide, isMine: boolean) {
  const itemId = players.find((player) => player.side === side)?.discItemId;
  const skin = itemId && getFootballImage(footballDiscTextures.get(itemId) ?? '');
  if (skin) return { name: itemId, picture: skin };
  const color = isMine ? 'blue' : 'red';
  return { name: color, picture: footballPicture(`DISC-${color}`) ?? plainDiscs[color] };
}

/** Both players have chosen the same skin. */
export function hasDuplicateDiscSkins({ players: [first, second] }: FootballState) {
  return Boolean(first?.discItemId) && first?.discItemId === second?.discItemId;
}
