import { expect, test, vi } from 'vitest';
import { openRoom, start, until } from '../rooms/testTable.ts';
import { signIn, startTestServer } from '../testPlayer.ts';

test('a match whose end could not be written ends a moment later, with one reward', async () => {
  const server = await startTestServer();
  const people = [await signIn(server, '+989171130001'), await signIn(server, '+989171130002')];
  const [sara, reza] = await openRoom(people, 'quoridor');
  if (!sara || !reza) throw new Error('Two players are needed.');
  await start([sara, reza]);

  const { store } = server.context;
  const complaint = vi.spyOn(console, 'error').mockReturnValue();
  const { change } = store;
  const write = vi.spyOn(store, 'change').mockImplementation((work) => {
    // The first write stores that he left, the second the end of the match.
    if (write.mock.calls.length === 2) throw new Error('disk full');
    return change(work);
  });
  const left = await reza.socket.emitWithAck('room:leave', { roomId: reza.roomId });
  expect(left).toEqual({ ok: true });
  expect(store.matches.size).toBe(1);
  await until('sara has won', () => sara.finished.length > 0);
  expect(complaint).toHaveBeenCalledOnce();
  vi.restoreAllMocks();

  expect(store.matches.size).toBe(0);
  expect(sara.finished).toHaveLength(1);
  expect(store.matchResults.find('user', sara.player.id)).toHaveLength(1);
  for (const { socket } of [sara, reza]) socket.close();
  await server.close();
});
