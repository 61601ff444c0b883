import {
  type BilliardsState,
  billiardsTableHeight,
  billiardsTableWidth,
} from '#rules/billiards/billiards.ts';
import type { UserId } from '#rules/records/ids.ts';

/** Width of the rails in table units. */
export const billiardsRailMarginX = 38;
export const billiardsRailMarginY = 36;
export const billiardsOuterWidth = billiardsTableWidth + 2 * billiardsRailMarginX;
export const billiardsOuterHeight = billiardsTableHeight + 2 * billiardsRailMarginY;
/** Pixels of the table's canvas to a table unit. */
export const billiardsPixelsPerUnit = 2;

/** Length of a pull for the strongest shot, in table units. */
const billiardsMaxPull = 110;

export const billiardsPullPower = (distance: number) => Math.min(1, distance / billiardsMaxPull);

const ownColor = '#86efac';
const rivalColor = '#fca5a5';
const neutralColor = '#fff7dc';

/** User UUID of the player for whom a potted ball counts. */
function ballOwner(
  { currentTurnUserId, matchWinnerUserId, players }: BilliardsState,
  number: number,
): UserId | null | undefined {
  if (number === 0) return matchWinnerUserId ?? currentTurnUserId;
  if (number === 8) return matchWinnerUserId;
  return players[number < 8 ? 0 : 1]?.id;
}

/** Colour of the label over a pocket: good or bad for the viewer. */
export function billiardsPocketLabelColor(
  state: BilliardsState,
  userId: UserId | null,
  number: number,
): string {
  if (!state.players.some(({ id }) => id === userId)) return neutralColor;
  return ballOwner(state, number) === userId ? ownColor : rivalColor;
}
