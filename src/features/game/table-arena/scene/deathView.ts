import { useEffect, useRef, useState } from 'react';
import type { TableArenaPlayer } from '#rules/table-arena/state.ts';
import { type TableArenaShot, tableArenaSelfShotMs } from '#rules/table-arena/timing.ts';

/** "follow" looks through the eyes of the dying character, "overhead" down on the table. */
export type DeathViewMode = 'none' | 'follow' | 'overhead';

export interface DeathView {
  mode: DeathViewMode;
  /** True while the picture fades to black and stays black. */
  isBlack: boolean;
}

const followMs = 1350;
/** Duration of the fade to black. */
export const deathFadeMs = 700;
const blackMs = 220;

const noDeath: DeathView = { mode: 'none', isBlack: false };
const overhead: DeathView = { mode: 'overhead', isBlack: false };

/** What the user sees after his own death; he who opens the match dead looks down on the table at once. */
export function useDeathView(
  player: TableArenaPlayer | undefined,
  lastShot: TableArenaShot | null | undefined,
): DeathView {
  const isDead = player?.isAlive === false;
  const [view, setView] = useState<DeathView>(isDead ? overhead : noDeath);
  const wasAlive = useRef(false);
  const shotHimself = useRef(false);
  // Only the shot that killed him counts, which is the last one when he dies.
  shotHimself.current = lastShot?.shooterUserId === player?.id && lastShot?.targetUserId === player?.id;

  useEffect(() => {
    if (!isDead) {
      wasAlive.current = true;
      setView(noDeath);
      return;
    }
    if (!wasAlive.current) return;
    const start = shotHimself.current ? tableArenaSelfShotMs : 0;
    const steps: [ms: number, view: DeathView][] = [
      [start, { mode: 'follow', isBlack: false }],
      [start + followMs, { mode: 'follow', isBlack: true }],
      [start + followMs + deathFadeMs + blackMs, overhead],
    ];
    const timers = steps.map(([ms, next]) => setTimeout(() => setView(next), ms));
    return () => timers.forEach(clearTimeout);
  }, [isDead]);
  return view;
}
