/*
 * Plays whole disco matches through real sockets against one test server that both tests share.
 * Its store outlives a test, so the two tests sign in with different phone numbers and start from
 * users without points. The helper brings a match past its loading gate and hands back the seats
 * with a way to end it early.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { proceedNow } from '../../matches/match.ts';
import { openAllGames, openRoom, send, start, until } from '../../rooms/testTable.ts';
import { signIn, startTestServer, type TestServer } from '../../testPlayer.ts';

let server: TestServer;

beforeAll(async () => {
  server = await startTestServer();
  openAllGames(server);
});
afterAll(() => server.close());

/** Starts a match; everybody has loaded it. */
async function dance(...phones: string[]) {
  const players = await Promise.all(phones.map((phone) => signIn(server, phone, 'رقصنده')));
  const seats = await openRoom(players, 'disco_party');
  await start(seats);
  const { matches } = server.context.store;
  const readMatch = () => matches.get(seats[0]?.matchId ?? '');
  for (const { matchId, roomId, socket } of seats) socket.emit('game:client-ready', { roomId, matchId });
  await until('the dance begins', () => readMatch()?.gate === null);
  return {
    seats,
    // Pulls the end of the match to the present and lets the server proceed at once, so no test
    // waits for the real time limit.
    endInTime() {
      const match = readMatch();
      if (match) proceedNow(server.context, matches.put({ ...match, endsAt: Date.now() }).id);
    },
  };
}

test('everybody who stays to the end gets the same points, and nobody wins', async () => {
  const { endInTime, seats } = await dance('+989171170001', '+989171170002', '+989171170003');
  const [sara, reza, nika] = seats;
  if (!sara || !reza || !nika) throw new Error('Somebody is missing');
  // The game's `apply` refuses whatever it is sent, so even a made-up action must come back as a
  // rejection.
  send(sara, 'disco_party:jump');
  await until('the move is refused', () => sara.rejected.length === 1);
  await nika.socket.emitWithAck('game:leave', { roomId: nika.roomId, matchId: nika.matchId });
  expect(reza.state?.status).toBe('playing');
  endInTime();
  await until('both hear the end', () => sara.finished.length + reza.finished.length === 2);
  const { losers, score, winners } = sara.finished[0]?.result ?? {};
  expect({ losers, winners }).toEqual({ losers: [], winners: [] });
  const pointsOf = ({ id }: { id: string }) => server.context.store.users.get(id)?.xp;
  // Nika left before the end and stays at 0, while the two who remained get 15 each although the
  // list of winners is empty.
  expect([sara, reza, nika].map(({ player }) => pointsOf(player))).toEqual([15, 15, 0]);
  expect(score).toMatchObject({ [sara.player.id]: 15, [reza.player.id]: 15 });
});

test('who dances alone gets no points', async () => {
  const { endInTime, seats } = await dance('+989171170004');
  endInTime();
  await until('the match ends', () => seats[0]?.finished.length === 1);
  expect(server.context.store.users.get(seats[0]?.player.id ?? '')?.xp).toBe(0);
});
