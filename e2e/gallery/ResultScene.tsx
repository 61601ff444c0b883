/*
 * Prepares four results for the same four players and opens the result dialog with the one whose
 * button is clicked. The click wraps the result in a finished-match message together with the
 * room's id and the players. Closing the dialog clears that message, which unmounts it.
 */
import { useState } from 'react';
import { MatchResultDialog } from '#rooms/lobby/result/MatchResultDialog.tsx';
import type { GameFinishedMessage, GameResult } from '#rules/records/match.ts';
import type { RoomRecord } from '#rules/records/room.ts';
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { viewer } from './people.ts';

/**
 * The index becomes the last digit of both ids, which keeps them distinct.
 */
const others = ['امیرحسین کریمی', 'نگار', 'Kian'].map((fullName, index) => ({
  userUuid: `44444444-4444-4444-8444-44444444444${index}`,
  userId: `40040040040${index}`,
  fullName,
  hasActiveSubscription: index === 0,
}));
/**
 * The viewer comes first, and winners are taken from the front, so the viewer is among them
 * whenever there are any.
 */
const players = [
  { userUuid: viewer.id, userId: viewer.userId, fullName: viewer.fullName, hasActiveSubscription: true },
  ...others,
];

const room: RoomRecord = {
  id: 'room',
  gameId: 'ludo',
  name: 'میز',
  game: { slug: 'ludo', name: 'Ludo' },
  status: 'waiting',
  ownerId: viewer.id,
  minPlayers: 2,
  maxPlayers: 4,
  canStart: true,
  isLocked: false,
  settings: {},
  activeMatch: null,
  players: [],
};

/** The first players win; without losers it is a draw. */
function resultOf(winnerCount: number, teamPoints?: [number, number]): GameResult {
  // With two winners, the first two ids win and score 20 each, and the other two lose and score
  // -20.
  const ids = players.map(({ userUuid }) => userUuid);
  return {
    winners: ids.slice(0, winnerCount),
    losers: ids.slice(winnerCount),
    score: Object.fromEntries(ids.map((id, index) => [id, index < winnerCount ? 20 : -20])),
    teamPoints,
  };
}

/**
 * A draw puts all four players among the winners; the last entry has neither winners nor losers,
 * nor any scores.
 */
const results: Record<string, GameResult> = {
  تک‌نفره: resultOf(1),
  تیمی: resultOf(2, [15, 13]),
  مساوی: resultOf(4),
  لغو: { winners: [], losers: [], score: {} },
};

/** Results of matches with four players. */
export function ResultScene() {
  // Null means no dialog. In the button list below, `result` is the mapped entry and hides this
  // state.
  const [result, setResult] = useState<GameFinishedMessage | null>(null);
  return (
    <main className="flex min-h-dvh flex-wrap content-start gap-3 bg-[#8fcf7e] p-4">
      {Object.entries(results).map(([name, result]) => (
        <Button3D
          key={name}
          text={name}
          onClick={() => setResult({ roomId: room.id, matchId: name, gameSlug: 'ludo', result, players })}
        />
      ))}
      {result && (
        <MatchResultDialog
          open
          room={room}
          result={result}
          currentUserId={viewer.id}
          onClose={() => setResult(null)}
        />
      )}
    </main>
  );
}
