import type { FootballSide, FootballState } from '#rules/football/football.ts';
import { footballAssetUrls, getFootballImage } from '../media.ts';
import { footballDiscTextures } from '../skins.ts';
import { paintPlainDisc } from './paint.ts';

/** Decoded picture of the football pack; null when it could not be loaded. */
export const footballPicture = (name: string) =>
  getFootballImage(footballAssetUrls[`./download/images/${name}.png`] ?? '');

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
