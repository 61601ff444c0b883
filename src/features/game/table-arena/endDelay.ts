import type { TableArenaState } from '#rules/table-arena/state.ts';
import { tableArenaShotDurationMs } from '#rules/table-arena/timing.ts';

/** Duration of the last shot's animation, for which the winner waits. */
export const getTableArenaEndDelayMs = ({
  endedBy,
  lastShot,
}: Pick<TableArenaState, 'endedBy' | 'lastShot'>) =>
  endedBy === 'last_standing' && lastShot ? tableArenaShotDurationMs(lastShot) : 0;
