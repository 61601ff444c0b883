/*
 * Checks the lobby's pure helpers without rendering or a socket: name colours, the owner's start
 * hint, room settings and the match result. The two builders make complete records from a few
 * changed fields, so each case states just what matters to it.
 */
import { describe, expect, it, test } from 'vitest';
import { findGame } from '#features/game/games.ts';
import type { GameResult } from '#rules/records/match.ts';
import type { RoomPlayer, RoomRecord } from '#rules/records/room.ts';
import { isScoreDoubled, mergeResultPlayers, rankPlayers, standingOf } from './result/resultPlayers.ts';
import { describeRoomSettings, readDraft, settingsOf } from './settings/roomSettings.ts';
import { startHint } from './startHint.ts';

/**
 * The base seat is connected, not ready and without a seat index, so a test about readiness needs
 * no change while one about absence must set isConnected.
 */
const member = (userUuid: string, change: Partial<RoomPlayer> = {}): RoomPlayer => ({
  id: `seat of ${userUuid}`,
  userUuid,
  userId: '1',
  fullName: null,
  avatarUrl: null,
  isBot: false,
  hasActiveSubscription: false,
  gameScore: 0,
  isReady: false,
  isConnected: true,
  disconnectedUntil: null,
  seatIndex: null,
  cancelRequested: false,
  ...change,
});

const roomOf = (slug: string, players: RoomPlayer[], change: Partial<RoomRecord> = {}): RoomRecord => ({
  id: 'r',
  gameId: 'g',
  name: 'اتاق',
  game: { slug, name: slug },
  status: 'waiting',
  ownerId: 'a',
  minPlayers: 2,
  maxPlayers: 6,
  canStart: false,
  isLocked: false,
  settings: {},
  activeMatch: null,
  players,
  ...change,
});

describe('team colours', () => {
  const colors = (room: RoomRecord) =>
    room.players.map((player) => findGame(room.game.slug)?.nameClass?.(room, player));

  // Sorted by id and without the absent b, the order is a, c, so a gets the first colour and c the
  // second, although c stands first in the room.
  it('pairs volleyball players by their ids and passes over those who are away', () => {
    const [c, b, a] = colors(
      roomOf('volleyball', [member('c'), member('b', { isConnected: false }), member('a')]),
    );
    expect(b).toBeUndefined();
    expect(a).toMatch(/ff8080/);
    expect(c).toMatch(/7cc4ff/);
  });

  // Counting from zero, a has seat 3 and b, without a seat, has place 1. Both are odd, so they
  // share a team, while c on seat 0 is in the other.
  it('gives hokm its teams by seat, or by place without one', () => {
    const [first, second, third] = colors(
      roomOf('hokm_pasoor', [member('a', { seatIndex: 3 }), member('b'), member('c', { seatIndex: 0 })]),
    );
    expect(first).toBe(second);
    expect(third).not.toBe(first);
  });

  test.each([
    [2, ['E23B3B', 'F0AE12']],
    [3, ['E23B3B', '3B82F6', 'F0AE12']],
    [4, ['E23B3B', '3B82F6', 'F0AE12', '3ECD54']],
  ])('ludo with %d players', (count, expected) => {
    // The seats are 0, 2, 4 and 6, so the colours must follow the order of the players and not the
    // raw seat index. Two players get the first and third of the four colours, not neighbouring
    // ones.
    const players = ['a', 'b', 'c', 'd']
      .slice(0, count)
      .map((id, index) => member(id, { seatIndex: 2 * index }));
    const shown = colors(roomOf('ludo', players));
    // Cuts the six hex digits out of the class name, after a prefix of seven characters.
    expect(shown.map((color) => color?.slice(7, 13))).toEqual(expected);
  });
});

// A null pattern means that no hint is expected. The first two rooms differ only in the loaded
// assets, which shows that missing assets count even when canStart is true. In the third, two
// players are present but one is disconnected, so the minimum of 2 is not reached.
test.each<[string, RoomRecord, boolean, RegExp | null]>([
  ['the game still loads', roomOf('chess', [], { canStart: true }), false, /دانلود/],
  ['all is well', roomOf('chess', [], { canStart: true }), true, null],
  ['a player is away', roomOf('chess', [member('a'), member('b', { isConnected: false })]), true, /حداقل 2/],
  ['the teams are uneven', roomOf('volleyball', [member('a'), member('b'), member('c')]), true, /هم‌اندازه/],
  ['somebody is not ready', roomOf('chess', [member('a'), member('b')]), true, /Ready/],
])('the owner is told when %s', (_, room, areAssetsReady, hint) => {
  const told = startHint(room, areAssetsReady);
  if (hint) expect(told).toMatch(hint);
  else expect(told).toBeNull();
});

test('settings go to the server whole, and only those of the game', () => {
  // Parsing JSON lets a wrongly typed value past the compiler. The text "5" is not accepted as a
  // number of rounds, so tic_tac_toe falls back to 3.
  const settings = JSON.parse('{"rounds": "5", "fallingTiles": true}');
  const sent = (slug: string) => settingsOf(readDraft(roomOf(slug, [], { isLocked: true, settings })));
  // privateRoom comes from the room's isLocked, not from its settings; rounds is dropped because
  // color_floor has no such setting.
  expect(sent('color_floor')).toEqual({ privateRoom: true, fallingTiles: true });
  expect(sent('tic_tac_toe')).toEqual({ rounds: 3, boardSize: 3, privateRoom: true });
  expect(sent('chess')).toEqual({ privateRoom: true });
});

test.each([
  ['tic_tac_toe', { rounds: 5, boardSize: 3, privateRoom: true }, 'rounds: 5 · boardSize: 3'],
  ['chess', { privateRoom: true }, 'Default settings'],
  ['color_floor', { fallingTiles: true }, 'حالت کاشی‌های سقوط‌کننده فعال است'],
])('members read the settings of %s', (slug, settings, text) => {
  expect(describeRoomSettings(slug, settings)).toBe(text);
});

describe('match result', () => {
  // Player c has points but is in neither list, which covers those who neither won nor lost.
  const result: GameResult = { winners: ['a'], losers: ['b'], score: { a: 20, b: 0, c: 5 } };

  // A blank name counts as missing and is filled from the room, while the match's own userId '9'
  // wins over the room's '1'. With no players in the match, the very same array comes back, hence
  // toBe.
  it('takes names from the room, and the room itself when the match names nobody', () => {
    const present = [member('a', { fullName: 'آرش', avatarUrl: 'a.png' }), member('c')];
    const named = mergeResultPlayers([{ userUuid: 'a', userId: '9', fullName: ' ' }], present);
    expect(named).toMatchObject([{ userId: '9', fullName: 'آرش', avatarUrl: 'a.png' }]);
    expect(mergeResultPlayers([], present)).toBe(present);
  });

  test.each([
    ['a', 'won'],
    ['b', 'lost'],
    ['c', 'none'],
  ])('%s has %s', (userId, standing) =>
    expect(standingOf({ gameSlug: 'chess', result }, userId)).toBe(standing),
  );

  // With a and c as winners, chess without losers is a draw. With b as loser the game decides:
  // hokm_pasoor is played in teams, so a has won, while in table_arena the two share first place
  // and draw.
  test('a draw names everybody as winner; a team wins together, players who share the first place do not', () => {
    const winners = ['a', 'c'];
    const standingIn = (gameSlug: string, losers: string[]) =>
      standingOf({ gameSlug, result: { ...result, winners, losers } }, 'a');
    expect(standingIn('chess', [])).toBe('draw');
    expect(standingIn('hokm_pasoor', ['b'])).toBe('won');
    expect(standingIn('table_arena', ['b'])).toBe('draw');
  });

  // Winner a with 20 points stands above c with 30. The rest go by points: c with 30, then b with
  // 0, and d, who has no score, last.
  test('winners stand first, also above losers with more points', () => {
    const players = ['b', 'c', 'd', 'a'].map((userUuid) => member(userUuid));
    const ranked = rankPlayers(players, { ...result, score: { a: 20, b: 0, c: 30 } });
    expect(ranked.map(({ userUuid }) => userUuid)).toEqual(['a', 'c', 'b', 'd']);
  });

  // Without a list, winning decides: a is doubled and b is not. Once a list is given it decides
  // alone, so loser b in it is doubled and winner a is not when it is empty.
  test.each<[string, string[] | undefined, boolean]>([
    ['a', undefined, true],
    ['b', undefined, false],
    ['b', ['b'], true],
    ['a', [], false],
  ])('the subscriber %s with doubled %j', (userUuid, vipScoreUserIds, isDoubled) => {
    const player = { userUuid, userId: '1', hasActiveSubscription: true };
    expect(isScoreDoubled({ ...result, vipScoreUserIds }, player)).toBe(isDoubled);
  });
});
