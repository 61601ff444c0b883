import type { Scene } from 'phaser';
import type { HokmState } from '#rules/hokm/hokm.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { HokmSceneLayout } from './layout.ts';

/** State shared by hand, trick and deal. */
export interface HokmTable {
  readonly scene: Scene;
  layout: HokmSceneLayout;
  /** The latest state, which may not be drawn yet. */
  state: HokmState | null;
  viewerId: UserId | null;
  /** True while a completed trick is animated. Drawing and dragging wait for its end. */
  isGathering: boolean;
}

export const isMyTurn = ({ state, viewerId }: HokmTable) =>
  viewerId !== null && state?.status === 'playing' && state.currentTurnUserId === viewerId;
