// @vitest-environment jsdom
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { activeGameStore, clearActiveGame } from '#core/match/activeGameStore.ts';
import { clearMatch, matchSyncStore } from '#core/match/matchSyncStore.ts';
import { toastStore } from '#core/messages/toastStore.ts';
import { markPendingRoomLeave } from '#core/pendingRoomLeave.ts';
import type { GameResult, GameState } from '#rules/records/match.ts';
import type { RoomRecord } from '#rules/records/room.ts';
import { socketEvents } from '#rules/socketEvents.ts';
import { leaveMatch, sendGameAction, sendMove } from './matchCommands.ts';
import { followMatch } from './matchMessages.ts';
import { createMatchPageStore, type MatchPage } from './matchPage.ts';

type Listener = (message?: object) => void;
/**
 * Stands in for the socket. It is hoisted because vi.mock factories are moved above the imports,
 * where an ordinary constant would not exist yet. It keeps listeners by event, so that a test can
 * play the server, and records what is sent.
 */
const channel = vi.hoisted(() => {
  const listeners = new Map<string, Set<Listener>>();
  const sent: [string, object][] = [];
  return {
    listeners,
    sent,
    connected: true,
    on: (event: string, listener: Listener) =>
      listeners.set(event, (listeners.get(event) ?? new Set()).add(listener)),
    off: (event: string, listener: Listener) => listeners.get(event)?.delete(listener),
    emit: (event: string, message: object) => sent.push([event, message]),
    // Leaving succeeds by default; the test of a missing answer replaces this once with a
    // rejection.
    emitWithAck: async (_event: string) => ({ ok: true }),
    // Returns the same object, so that timeout().emitWithAck() reaches the mock above. The time
    // limit itself is not imitated.
    timeout: () => channel,
  };
});
vi.mock('#core/channel.ts', () => ({ getSocket: () => channel }));
vi.mock('../visit/playerLeftSound.ts', () => ({ playPlayerLeftSound: vi.fn() }));

/**
 * Plays a message from the server: the listeners run synchronously, so a test can check the
 * effects on the next line.
 */
const receive = (event: string, message?: object) => {
  for (const listener of channel.listeners.get(event) ?? []) listener(message);
};
const players = [
  { id: 'me', userId: '1', avatarUrl: null },
  { id: 'you', userId: '2', avatarUrl: null },
];
/**
 * Builds a new object at each call. The tests of a sent move rely on this: they compare by
 * identity to see whether the board took a state of the same version.
 */
const state = (status = 'playing', extra: object = {}): GameState => ({
  game: 'chess',
  status,
  players,
  ...extra,
});
const match = { roomId: 'R', matchId: 'M', gameSlug: 'chess' };
const sync = (version: number, name = 'playing') => ({
  ...match,
  version,
  state: state(name),
  serverTime: Date.now(),
});
/**
 * The active match in here has neither version nor state, so a room message alone gives the board
 * no position.
 */
const room = (status: string, members = ['me', 'you']) => ({
  id: 'R',
  gameId: 'G',
  status,
  activeMatch: status === 'in_game' ? match : null,
  players: members.map((userUuid) => ({ userUuid })),
});

let page: MatchPage;
let stop: () => void;

beforeEach(() => {
  // Comes before followMatch, so that the timers and dates of the code under test are under the
  // test's control from the start.
  vi.useFakeTimers();
  history.replaceState(null, '', '/rooms/R/game');
  sessionStorage.clear();
  // The stores belong to their modules and outlive a test, so the match, the sent messages and the
  // toasts are emptied before the page begins to listen.
  clearActiveGame();
  clearMatch();
  channel.sent.length = 0;
  toastStore.setState({ toasts: [] });
  page = {
    roomId: 'R',
    token: 'T',
    userId: 'me',
    knownRoom: null,
    store: createMatchPageStore({ roomId: 'R', knownRoom: null }),
    rememberMembership: vi.fn(),
    returnToRoomList: vi.fn(),
    wasRoomMember: () => true,
    goTo: vi.fn(),
    refreshResults: vi.fn(),
  };
  stop = followMatch(page);
});
afterEach(() => {
  // Stops listening while the fake timers are still in place, as they were when following began.
  stop();
  vi.useRealTimers();
});

const shownStatus = () => activeGameStore.getState().activeGame?.state.status;
/** Paths to which the page has navigated. */
const paths = () => vi.mocked(page.goTo).mock.calls.map(([path]) => path);
const sentEvents = () => channel.sent.map(([event]) => event);
const toasts = () => toastStore.getState().toasts.map(({ message }) => message);

it('joins the room at every connection, but not while the user is leaving it', () => {
  receive('connect');
  markPendingRoomLeave('R');
  receive('connect');
  // One join comes from followMatch itself, since the mocked socket is already connected, and one
  // from the first connect event. The second connect event adds none because the leave is pending
  // by then.
  expect(channel.sent).toEqual(
    Array(2).fill([socketEvents.roomJoin, { roomId: 'R', existingMemberOnly: true }]),
  );
});

it('tells once who wants to cancel the match, unless the user has asked for it too', () => {
  const votes = (...voters: string[]) => ({
    ...room('in_game', ['me', 'you', 'she']),
    players: ['me', 'you', 'she'].map((id) => ({
      userUuid: id,
      userId: id,
      cancelRequested: voters.includes(id),
    })),
  });
  // The vote of "you" appears, is withdrawn and appears again, which must give one toast in all.
  // In the last state "she" votes too, but the user has voted himself, so nothing is told about
  // her.
  for (const state of [votes(), votes('you'), votes(), votes('you'), votes('you', 'me', 'she')]) {
    receive(socketEvents.roomState, state);
  }
  expect(toasts()).toEqual([expect.stringMatching(/^you درخواست لغو بازی دارد/)]);
  // What was told is remembered for one match: the same vote in match N gives a second toast.
  const next = { ...votes('you'), activeMatch: { ...match, matchId: 'N' } };
  receive(socketEvents.roomState, next);
  expect(toasts()).toHaveLength(2);
  // Ending the page also takes its toasts away, so they do not follow the user elsewhere.
  stop();
  expect(toasts()).toEqual([]);
});

describe('when the match has ended while the lobby gave way to this page', () => {
  const result: GameResult = { winners: ['me'], losers: ['you'], score: {} };

  it('asks for the result of the match that the lobby knew', () => {
    // Following starts over, because beforeEach began it with no known room and its join could not
    // name a match.
    stop();
    page.store.setState({ room: room('in_game') as RoomRecord });
    stop = followMatch(page);
    expect(channel.sent.at(-1)?.[1]).toMatchObject({ matchId: 'M' });
  });

  it.each(['chess', 'hot_potato'])('goes on to the lobby, which shows the result of %s', (gameSlug) => {
    receive(socketEvents.gameSync, { ...sync(1), gameSlug });
    // The room is already waiting when the result comes, so the board is cleared by then. The
    // result must still be kept for the lobby, and the page must navigate just once.
    receive(socketEvents.roomState, room('waiting'));
    receive(socketEvents.gameFinished, { ...match, gameSlug, result });
    expect(paths()).toEqual(['/rooms/R']);
    expect(activeGameStore.getState().lastFinishedGame).toMatchObject({ result });
  });
});

it('asks for the new points after leaving a match, whose end is not told any more', async () => {
  receive(socketEvents.gameSync, sync(5));
  // The mocked answer is positive, so leaveMatch runs to its end: it refreshes the results and
  // then goes to the games.
  await leaveMatch(page, 'leave');
  expect(page.refreshResults).toHaveBeenCalledOnce();
  expect(paths()).toEqual(['/games']);
});

it('stays in the match when leaving it finds no answer, and asks for what it has ignored meanwhile', async () => {
  receive(socketEvents.gameSync, sync(5));
  // leaveMatch turns the rejection into a refusal with its own text. It then removes the pending
  // mark, joins again and returns false.
  vi.spyOn(channel, 'emitWithAck').mockRejectedValueOnce(new Error('operation has timed out'));
  expect(await leaveMatch(page, 'leave')).toBe(false);
  expect(paths()).toEqual([]);
  expect(toasts()).toEqual([expect.stringContaining('خروج از بازی انجام نشد')]);
  // This join names the match, unlike the one sent before a match was known.
  expect(channel.sent.at(-1)).toEqual([
    socketEvents.roomJoin,
    { roomId: 'R', existingMemberOnly: true, matchId: 'M' },
  ]);
  // Room messages are ignored while a leave is pending, so storing this one proves that the mark
  // was removed.
  receive(socketEvents.roomState, room('in_game'));
  expect(page.store.getState().room).toMatchObject({ status: 'in_game' });
});

describe('while a match is played at version 5', () => {
  beforeEach(() => {
    receive(socketEvents.gameSync, sync(5));
    // Drops the join sent at the start, so that the lists below hold just what each test causes.
    channel.sent.length = 0;
  });
  // The version 0 taken over from sync does not count here; the board's version follows toVersion,
  // so events(5, 6) leads from 5 to 6.
  const events = (fromVersion: number, toVersion: number) => ({
    ...sync(0, 'new'),
    fromVersion,
    toVersion,
    events: [],
  });

  // Each row gives a message and what it leaves behind: the version, the events sent and the
  // toasts. Events from 8 to 9 leave a gap after 5, so version 9 is taken and a sync is requested
  // as well. The outdated refusal is spelled with other capitals and spaces than the "Stale
  // baseVersion" used further down, and must be recognised all the same.
  it.each([
    ['the next events', socketEvents.gameEvents, events(5, 6), { version: 6, sent: [], toasts: [] }],
    [
      'events after a gap',
      socketEvents.gameEvents,
      events(8, 9),
      { version: 9, sent: [socketEvents.gameSyncRequest], toasts: [] },
    ],
    [
      'a refusal without a reason',
      socketEvents.gameRejected,
      { ...match },
      { version: 5, sent: [socketEvents.gameSyncRequest], toasts: ['حرکت رد شد'] },
    ],
    [
      'a refusal of an outdated move',
      socketEvents.gameRejected,
      { ...match, reason: 'STALE  BASE  VERSION' },
      { version: 5, sent: [socketEvents.gameSyncRequest], toasts: [] },
    ],
    [
      'messages of another room',
      socketEvents.gameEvents,
      { ...events(5, 6), roomId: 'other' },
      { version: 5, sent: [], toasts: [] },
    ],
    [
      'a player who leaves the match',
      socketEvents.roomUserLeft,
      { roomId: 'R', userId: 'you', match: { id: 'M', playerName: 'سارا' } },
      { version: 5, sent: [], toasts: ['سارا از بازی خارج شد'] },
    ],
    [
      'a player who left another match',
      socketEvents.roomUserLeft,
      { roomId: 'R', userId: 'you', match: { id: 'N', playerName: 'سارا' } },
      { version: 5, sent: [], toasts: [] },
    ],
  ])('takes %s', (_, event, message, expected) => {
    receive(event, message);
    expect({ version: matchSyncStore.getState().version, sent: sentEvents(), toasts: toasts() }).toEqual(
      expected,
    );
    // Holds for all rows, including those in which another player leaves: the user himself stays.
    expect(page.returnToRoomList).not.toHaveBeenCalled();
  });

  it.each([
    ['the user was removed', socketEvents.roomUserLeft, { roomId: 'R', userId: 'me' }],
    ['the room lists him no more', socketEvents.roomState, room('in_game', ['you'])],
    ['the server knows no such room', socketEvents.roomError, { message: 'Room not found' }],
  ])('goes back to the rooms when %s, unless the user leaves anyway', (_, event, message) => {
    receive(event, message);
    expect(page.returnToRoomList).toHaveBeenCalledTimes(1);
    // The server's error is checked once only; the repetition during a pending leave concerns the
    // two messages about membership.
    if (event === socketEvents.roomError) return;
    markPendingRoomLeave('R');
    receive(event, message);
    // The count stays at one although the same message came twice, because leaving does its own
    // navigation.
    expect(page.returnToRoomList).toHaveBeenCalledTimes(1);
  });

  it('clears the board when the room waits again', () => {
    receive(socketEvents.roomState, room('waiting'));
    expect([shownStatus(), matchSyncStore.getState().version]).toEqual([undefined, 0]);
  });

  describe('after a move', () => {
    const readShown = () => activeGameStore.getState().activeGame?.state;
    let actionId: string;
    let shown: GameState | undefined;
    beforeEach(() => {
      // Sent without a predicted state, so the board keeps its object and the move waits for an
      // answer at version 5.
      actionId = sendGameAction(page, { type: 'chess:move' }) ?? '';
      shown = readShown();
    });

    it('keeps the board as it is until there is a newer state', () => {
      receive(socketEvents.gameSync, sync(5));
      // The sync brought an equal but new object. Identity shows that the board did not take it
      // while the move is awaited.
      expect(readShown()).toBe(shown);
      // A second move at version 5 returns null, as only the first in a position can count.
      // Version 6 ends the wait, and the next move is sent.
      expect(sendGameAction(page, { type: 'chess:move' })).toBeNull();
      receive(socketEvents.gameSync, sync(6, 'newer'));
      expect(shownStatus()).toBe('newer');
      expect(sendGameAction(page, { type: 'chess:move' })).not.toBeNull();
    });

    it('shows the same state again when the move is refused', () => {
      receive(socketEvents.gameRejected, { ...match, actionId, reason: 'Illegal move' });
      expect(toasts()).toEqual(['حرکت غیرمجاز است']);
      receive(socketEvents.gameSync, sync(5));
      // The refusal ends the wait, so a sync at the same version 5 is now taken and puts a new
      // object on the board.
      expect(readShown()).not.toBe(shown);
    });

    // One event that leads from version 5 to 6 after the move was sent at 5, together with the
    // state it results in.
    const crossing = (type: string, status = 'playing') => ({
      ...events(5, 6),
      state: state(status),
      events: [{ id: 'e', type }],
    });
    const outdated = () => ({ ...match, actionId, reason: 'Stale baseVersion' });
    const movesSent = () =>
      channel.sent.flatMap(([event, move]) => (event === socketEvents.gameAction ? [move] : []));

    it("sends it once more when only another player's departure has crossed it", () => {
      receive(socketEvents.gameEvents, crossing('match.player_left'));
      receive(socketEvents.gameRejected, outdated());
      receive(socketEvents.gameSync, sync(6));
      // The first refusal repeats the move with base version 6, since 5 is below the current 6. At
      // this second refusal the base version is 6 itself, so the move is not repeated again and
      // cannot loop.
      receive(socketEvents.gameRejected, outdated());
      expect(movesSent()).toEqual([
        expect.objectContaining({ actionId, baseVersion: 5 }),
        expect.objectContaining({ actionId, baseVersion: 6 }),
      ]);
      expect(toasts()).toEqual([]);
    });

    // In each case the position is no longer one for which the move was meant: the turn is over,
    // the match has finished, or a further event has led on to version 7.
    it.each([
      ['his turn has run out', () => receive(socketEvents.gameEvents, crossing('match.due'))],
      [
        'the departure has ended the match',
        () => receive(socketEvents.gameEvents, crossing('match.player_left', 'finished')),
      ],
      [
        'more has happened since',
        () => {
          receive(socketEvents.gameEvents, crossing('match.player_left'));
          receive(socketEvents.gameEvents, { ...crossing('match.due'), fromVersion: 6, toVersion: 7 });
        },
      ],
    ])('leaves it at the refusal when %s', (_, happen) => {
      happen();
      receive(socketEvents.gameRejected, outdated());
      expect(movesSent()).toHaveLength(1);
    });

    it('counts his next tap instead when he was faster than the refusal', () => {
      receive(socketEvents.gameEvents, crossing('match.player_left'));
      // The board is at version 6, so the wait at version 5 does not block this move. It replaces
      // the first one as the move being followed, and the late refusal must not send the first
      // again.
      const next = sendGameAction(page, { type: 'chess:move' });
      receive(socketEvents.gameRejected, outdated());
      expect(movesSent()).toMatchObject([{ actionId }, { actionId: next }]);
    });

    // The delay between sending and refusal decides: after 1000 ms nothing is told, after 4000 ms
    // the user learns that his move came too late. A sync for match N tells nothing, since the
    // move belonged to M.
    it.each([
      ['soon, as the turn ran out just before', 1000, sync(6), []],
      ['after a break, and was not played', 4000, sync(6), ['حرکت شما دیر رسید و انجام نشد.']],
      ['after a break, in which another match began', 4000, { ...sync(6), matchId: 'N' }, []],
    ])('tells of an outdated one that is refused %s', (_, delayMs, next, told) => {
      vi.advanceTimersByTime(delayMs);
      receive(socketEvents.gameRejected, { ...match, actionId, reason: 'Stale baseVersion' });
      // The refusal alone says nothing yet; the toast waits for the state that follows. The sync
      // comes twice below to show that it is told once.
      expect(toasts()).toEqual([]);
      receive(socketEvents.gameSync, next);
      receive(socketEvents.gameSync, next);
      expect(toasts()).toEqual(told);
    });
  });

  describe('after a roll in ludo, which the board does not show before the server answers', () => {
    // A position in which it is the user's turn to roll, so that sendMove plans a roll from it.
    const ludo = { ...state(), game: 'ludo', phase: 'rolling', currentTurnUserId: 'me' };
    const at = (version: number) => ({ ...sync(version), state: ludo });
    // An event that carries the id of the roll is its answer; without an id it is news of somebody
    // else, although both lead to version 6.
    const news = (actionId?: string) => ({
      ...at(0),
      fromVersion: 5,
      toVersion: 6,
      events: [{ id: 'e', type: 'any', actionId }],
    });
    const sentRolls = () => channel.sent.filter(([event]) => event === socketEvents.gameAction);
    let actionId: string;
    beforeEach(() => {
      // Replaces the chess position at the same version, which works because no move is awaited
      // yet.
      receive(socketEvents.gameSync, at(5));
      sendMove(page, 'ludo:roll');
      actionId = matchSyncStore.getState().sentMove?.message.actionId ?? '';
    });

    // The last number counts the rolls sent in all. sendMove treats a roll as pending while
    // sentMove is set, so a higher version by itself is not enough: news of somebody else leads to
    // version 6 and the second roll still waits.
    it.each([
      ['waits at first', () => {}, 1],
      ['waits after news of somebody else', () => receive(socketEvents.gameEvents, news()), 1],
      ['waits after the state in which it was sent', () => receive(socketEvents.gameSync, at(5)), 1],
      ['may follow its event', () => receive(socketEvents.gameEvents, news(actionId)), 2],
      ['may follow its refusal', () => receive(socketEvents.gameRejected, { ...match, actionId }), 2],
      ['may follow a newer state', () => receive(socketEvents.gameSync, at(6)), 2],
    ])('the next one %s', (_, happen, rolls) => {
      happen();
      sendMove(page, 'ludo:roll');
      expect(sentRolls()).toHaveLength(rolls);
    });

    it('sends it again when the page is opened anew, as the answer may have come meanwhile', () => {
      stop();
      stop = followMatch(page);
      const [first, again] = sentRolls();
      // The repeated message is equal down to its action id and base version, so it is the same
      // roll and not a second one.
      expect(again).toEqual(first);
    });
  });

  // Ends a match with empty lists unless the test names winners or losers; another match id makes
  // it the end of a different match.
  const finish = (result: Partial<GameResult>, matchId = 'M', gameSlug = 'chess') =>
    receive(socketEvents.gameFinished, {
      ...match,
      matchId,
      gameSlug,
      result: { winners: [], losers: [], score: {}, ...result },
    });
  const won = { winners: ['me'], losers: ['you'] };

  it('shows the result over the last position, then the lobby', () => {
    finish(won);
    // A waiting room clears the board at other times, but not while a result is shown. The
    // repeated end that follows must not restart the delay either: the lobby comes 2000 ms after
    // the first.
    receive(socketEvents.roomState, room('waiting'));
    finish(won);
    expect([page.store.getState().outcome, shownStatus()]).toEqual(['win', 'playing']);
    vi.advanceTimersByTime(1999);
    expect(paths()).toEqual([]);
    vi.advanceTimersByTime(1);
    expect(paths()).toEqual(['/rooms/R']);
    expect([page.store.getState().outcome, shownStatus()]).toEqual([null, undefined]);
  });

  it('says why a match without a mate is decided', () => {
    // The ending reason comes with the state, not with the result, so this sync has to arrive
    // before the end is told.
    receive(socketEvents.gameSync, { ...sync(6), state: state('finished', { endedBy: 'time_limit' }) });
    finish(won);
    expect(toastStore.getState().toasts).toMatchObject([{ message: expect.stringContaining('زمان بازی') }]);
  });

  it('lets a checkmate play out first', () => {
    // With a checkmate and a last move in the state, the result waits 1700 ms, so that the final
    // move can be seen.
    receive(socketEvents.gameSync, {
      ...sync(6),
      state: state('finished', { endedBy: 'checkmate', lastMove: {} }),
    });
    finish(won);
    vi.advanceTimersByTime(1699);
    expect(page.store.getState().outcome).toBe(null);
    vi.advanceTimersByTime(1);
    expect(page.store.getState().outcome).toBe('win');
  });

  // Without a winner and a loser to show there is no banner: nobody named leads to the lobby, a
  // loss for everybody to the games, and the end of another match nowhere. The ten seconds show
  // that no navigation follows late.
  it.each([
    ['nobody is named', {}, 'M', '/rooms/R'],
    ['everybody has lost', { losers: ['me', 'you'] }, 'M', '/games'],
    ['another match has ended', won, 'N', null],
  ])('wastes no time when %s', (_, result, matchId, path) => {
    finish(result, matchId);
    vi.advanceTimersByTime(10_000);
    expect(paths()).toEqual(path ? [path] : []);
  });

  it('leaves for the games when the user was leaving anyway', () => {
    markPendingRoomLeave('R');
    finish(won);
    // No time is advanced: a pending leave skips the banner and its delay.
    expect(paths()).toEqual(['/games']);
  });

  it('stays for the next match', () => {
    finish(won);
    const next = { ...match, matchId: 'N', version: 1, initialState: state('new'), serverTime: Date.now() };
    // Arrives while the result is still shown. It removes the outcome, puts the new position on
    // the board and cancels the navigation that was due after 2000 ms.
    receive(socketEvents.roomGameStarted, next);
    vi.advanceTimersByTime(10_000);
    expect([page.store.getState().outcome, shownStatus()]).toEqual([null, 'new']);
    expect(paths()).toEqual([]);
  });
});

describe('a match that waits for its players', () => {
  const started = {
    ...match,
    gameSlug: 'football',
    version: 1,
    initialState: state(),
    serverTime: Date.now(),
    loadingGate: true,
  };
  beforeEach(() => {
    receive(socketEvents.roomGameStarted, started);
    // Leaves just the messages that the end of the gate causes, which the last test counts.
    channel.sent.length = 0;
  });
  // The gate is known in two places, the page's store and the active game; both have to change
  // together.
  const isGated = () => [
    page.store.getState().gate !== null,
    activeGameStore.getState().activeGame?.loadingGate,
  ];

  it('names the players of the state until the server tells who is ready', () => {
    expect(page.store.getState().gate?.players.map(({ userUuid }) => userUuid)).toEqual(['me', 'you']);
    const gate = { ...match, phase: 'waiting', players: [], deadlineAt: 1, serverTime: 1 };
    receive(socketEvents.gameLoadingState, gate);
    // A repeated start must not put the players of the state back over the list from the server,
    // here an empty one. The gate also stays up although its deadline has long passed, as its end
    // is for the server to tell.
    receive(socketEvents.roomGameStarted, started);
    expect(page.store.getState().gate?.players).toEqual([]);
    expect(isGated()).toEqual([true, true]);
  });

  // The last value says whether a sync is requested. The started phase brings no state, so one has
  // to be asked for; the other two messages carry the state at version 2 themselves.
  it.each([
    ['the started phase', socketEvents.gameLoadingState, { phase: 'started' }, true],
    ['a sync without a gate', socketEvents.gameSync, { ...sync(2), loadingGate: false }, false],
    [
      'the event of it',
      socketEvents.gameEvents,
      { ...sync(2), fromVersion: 1, toVersion: 2, events: [{ id: 'e', type: 'match.loading_complete' }] },
      false,
    ],
  ])('begins with %s', (_, event, message, asksForSync) => {
    receive(event, { ...match, ...message });
    expect(isGated()).toEqual([false, false]);
    expect(sentEvents()).toEqual(asksForSync ? [socketEvents.gameSyncRequest] : []);
  });
});
