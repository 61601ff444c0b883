import { useEffect, useMemo, useState } from 'react';
import { useStore } from 'zustand';
import { activeGameStore } from '#core/match/activeGameStore.ts';
import type { RoomVisit } from '../visit/roomVisit.ts';
import { loadMatch } from './loadMatch.ts';
import { followMatch } from './matchMessages.ts';
import { createMatchPageStore, type MatchPage } from './matchPage.ts';

/** Loads the room's match and keeps it up to date. */
export function useMatchPage(visit: RoomVisit): MatchPage {
  const [store] = useState(() => createMatchPageStore(visit));
  const page = useMemo<MatchPage>(() => ({ ...visit, store }), [visit, store]);
  const heldRoomId = useStore(activeGameStore, ({ activeGame }) => activeGame?.roomId);

  useEffect(() => followMatch(page), [page]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a match that came or went is worth a look at the room
  useEffect(() => loadMatch(page), [page, heldRoomId]);

  return page;
}
