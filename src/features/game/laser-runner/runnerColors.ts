import type { UserId } from '#rules/records/ids.ts';
import type { CharacterPlayer } from '#rules/records/realtime.ts';

const ownColor = '#45eff3';
/** By seat. */
export const runnerSeatColors = [
  '#78fff0',
  '#ffaf46',
  '#9eb2ff',
  '#ff789e',
  '#b9ef69',
  '#e091ff',
  '#80cdff',
  '#ffc580',
] as const;

/** Of his clothes, the same on every phone. */
export const clothesColor = ({ seatIndex }: CharacterPlayer): string =>
  runnerSeatColors[seatIndex % runnerSeatColors.length] ?? ownColor;

/** Of the ring under his feet. */
export const ringColor = (player: CharacterPlayer, userId: UserId | null): string =>
  player.id === userId ? ownColor : clothesColor(player);
