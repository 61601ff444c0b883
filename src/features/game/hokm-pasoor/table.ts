import type { Scene } from 'phaser';
import type { HokmState } from '#runtime/rules/hokm/hokm.ts';
import type { HokmLayout } from './layout.ts';

/** What hand, trick and deal share. */
export interface HokmTable {
  readonly scene: Scene;
  layout: HokmLayout;
  /** The newest one, also while an older one is still drawn. */
  state: HokmState | null;
  /** UUID. */
  viewerId: string | null;
  /** A finished trick comes together: nothing else moves meanwhile, and no card can be taken. */
  isGathering: boolean;
}

export const isMyTurn = ({ state, viewerId }: HokmTable) =>
  viewerId !== null && state?.status === 'playing' && state.currentTurnUserId === viewerId;
