/*
 * Leaves a room open in the middle of a match, as a server finds it when it starts again. A stored
 * match serves as the pattern: its people are exchanged for the given players and its times are
 * moved so that its last change falls on the end of the year. The room, its members and its chat
 * are then built around that match with the same ids and seats.
 */
import { randomUUID } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { iso, texts } from '../crowdWords.ts';
import type { Player } from './people.ts';
import type { Year } from './year.ts';

interface StoredMatch {
  id: string;
  roomId: string;
  gameId: string;
  slug: string;
  players: { userUuid: string; userId: string; fullName: string; isBot: boolean }[];
  startedAt?: number;
  changedAt: number;
}

const earlierMatches = readFileSync(
  new URL('../../store/earlierMatches.jsonl', import.meta.url),
  'utf8',
).split('\n');

/** A stored match of the tests' data, as if these players had played it until the server was stopped. */
function takeMatch({ end, games }: Year, slug: string, players: Player[]): StoredMatch {
  const line = earlierMatches.find((text) => text.includes(`"slug":"${slug}"`)) ?? '';
  const stored: StoredMatch = JSON.parse(line);
  // Added to each time in the match, this keeps their distances. If the last change was 600
  // seconds before `end`, all of them move by 600,000 ms.
  const passedMs = end - stored.changedAt;
  // The ids are replaced in the text and not in `players` alone, because they may also occur
  // deeper in the state of the match. A seat without a given player keeps its old ids.
  const renamed = stored.players.reduce((text, { userId, userUuid }, seat) => {
    const account = players[seat]?.account;
    return account ? text.replaceAll(userUuid, account.id).replaceAll(userId, account.userId) : text;
  }, line);
  const match: StoredMatch = JSON.parse(renamed, (_key, value: unknown) => {
    // Numbers above 1e12 are taken for milliseconds since the epoch, which passed that value in
    // 2001; scores and durations stay below it.
    if (typeof value === 'number' && value > 1e12) return value + passedMs;
    const isTime = typeof value === 'string' && /^\d{4}-\d\d-\d\dT/.test(value);
    return isTime ? iso(Date.parse(value) + passedMs) : value;
  });
  // These fields must follow the spread to win over the pattern's own values.
  return {
    ...match,
    id: randomUUID(),
    roomId: randomUUID(),
    gameId: games.find((game) => game.slug === slug)?.id ?? '',
    startedAt: end - 60_000,
    players: match.players.map((player, seat) => ({
      ...player,
      fullName: players[seat]?.account.fullName ?? '',
      isBot: players[seat]?.isBot ?? false,
    })),
  };
}

/** A room with a running match and a chat, whose members were there when the server was stopped. */
export function openRoom(year: Year, slug: string, players: Player[]) {
  const { end, games, rows } = year;
  const match = takeMatch(year, slug, players);
  const { fullName = '', id: ownerId } = players[0]?.account ?? {};
  const { gameId, id: matchId, roomId } = match;
  // The room opens five minutes before the end and the match starts one minute before it, so the
  // room is older than its match.
  const openedAt = end - 5 * 60_000;
  const createdAt = iso(openedAt);
  rows.put('matches', match);
  rows.put('rooms', {
    id: roomId,
    gameId,
    slug,
    name: fullName,
    ownerId,
    settings: { privateRoom: false },
    members: players.map(({ account, isBot }, seatIndex) => ({
      id: randomUUID(),
      userId: account.id,
      isBot,
      seatIndex,
      isReady: true,
      cancelRequested: false,
      joinedAt: createdAt,
      disconnectedUntil: null,
      leavesAt: null,
    })),
    kickedIds: [],
    invitedIds: [],
    matchId,
    lastFinish: null,
    quietSince: createdAt,
    createdAt,
  });
  const maxPlayers = games.find((game) => game.slug === slug)?.maxPlayers;
  // There is no `closed` here, unlike in `playInRoom`: the room still exists, and its messages are
  // stored as single rows.
  rows.put('roomChats', { id: roomId, name: fullName, gameId, maxPlayers });
  for (const [index, message] of texts.entries()) {
    // The first two players take turns in writing.
    const { fullName: name, id: userUuid, userId } = players[index % 2]?.account ?? {};
    const time = iso(openedAt + index * 20_000);
    rows.put('roomMessages', { id: randomUUID(), roomId, userUuid, userId, name, message, createdAt: time });
  }
}
