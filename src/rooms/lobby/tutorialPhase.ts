import type { LobbyPhase } from '#core/appTutorial/store.ts';
import type { RoomRecord } from '#runtime/rules/records/room.ts';

/** How far a new owner's first room has come. */
export function tutorialPhase(
  { players, canStart }: Pick<RoomRecord, 'players' | 'canStart'>,
  userId: string,
  areAssetsReady: boolean,
): LobbyPhase {
  if (players.every((player) => player.userUuid === userId)) return 'wait-players';
  if (!canStart) return 'wait-ready';
  return areAssetsReady ? 'start' : 'downloading';
}
