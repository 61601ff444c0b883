/*
 * Shows the disco board with made-up players and a fixed playing state, and ignores the moves that
 * the board sends.
 */
import { isGraphicsQuality } from '#core/settings/graphics.ts';
import { Board } from '#features/game/disco-party/Board.tsx';
import type { DiscoPartyPlayer } from '#rules/records/discoParty.ts';
import { boardWithoutMatch } from './boardWithoutMatch.tsx';

/**
 * Names double as player and user ids, so they have to be unique.
 */
const names = [
  'آرش',
  'سارا',
  'مهدی رضایی',
  'Nika',
  'کیان',
  'پریسا محمدی',
  'رها',
  'بردیا',
  'نگار',
  'سامان',
  'ترانه',
  'یاسمن',
];

/** The disco without a server: `players` and `quality` are URL parameters. */
export function DiscoScene() {
  const query = new URLSearchParams(location.search);
  const quality = query.get('quality');
  // Four players by default, and at most twelve, as `slice` stops at the end of the list. Colours
  // repeat after eight: seat 8 gets colour 0 again.
  const players = names.slice(0, Number(query.get('players') ?? 4)).map(
    (name, seatIndex): DiscoPartyPlayer => ({
      id: name,
      userId: name,
      avatarUrl: null,
      seatIndex,
      colorIndex: seatIndex % 8,
    }),
  );
  // The spread comes first, so the props after it win. An unknown quality falls back to `high`,
  // and no players means no current user.
  return (
    <div className="fixed inset-0">
      <Board
        {...boardWithoutMatch}
        state={{ game: 'disco_party', status: 'playing', players, endsAt: Date.now() + 100_000 }}
        sendMove={() => {}}
        currentUserId={players[0]?.id ?? null}
        quality={isGraphicsQuality(quality) ? quality : 'high'}
        nameByPlayerId={new Map(players.map(({ id }) => [id, id]))}
      />
    </div>
  );
}
