/*
 * Names the first step still open: company, readiness, then the download.
 */
import type { LobbyPhase } from '#core/appTutorial/store.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { RoomRecord } from '#rules/records/room.ts';

/** The tutorial's phase in a new owner's first room. */
export function tutorialPhase(
  { players, canStart }: Pick<RoomRecord, 'players' | 'canStart'>,
  userId: UserId,
  areAssetsReady: boolean,
): LobbyPhase {
  // Also true for an empty list, so a room without players waits as well.
  if (players.every((player) => player.userUuid === userId)) return 'wait-players';
  if (!canStart) return 'wait-ready';
  return areAssetsReady ? 'start' : 'downloading';
}
