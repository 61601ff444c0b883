// Load generator of realtime.ts, one of several processes. Its players start a new match whenever one ends.
import type { RoomGameStartedMessage } from '#rules/records/match.ts';
import type { GameSnapshotMessage } from '#rules/records/realtime.ts';
import type { RoomRecord } from '#rules/records/room.ts';
import { findGame } from '../rooms/testTable.ts';
import { createDevice, createPlayer, type TestPlayer } from '../testPlayer.ts';
import { createTally, jobShape, playersInMatch, type RealtimeJob } from './realtimeJob.ts';

const inputMs = 50;
const gaps = createTally();

/**
 * Plays for one person, led by the server's messages: a waiting room makes him ready, and a full
 * room of ready players makes the owner start. When the room is waiting again after a match, the
 * same steps bring the next one.
 */
function sit(player: TestPlayer, roomId: string) {
  const socket = player.connect();
  let matchId = '';
  // Several room states can arrive before the match begins; this lets the owner ask for the start
  // only once.
  let isStarting = false;
  let last = { matchId: '', at: 0 };
  let direction = Math.random() * 7;
  // About 1.7e15, which is still below 2^53, so adding 1 for each input stays exact.
  let seq = Date.now() * 1000;

  socket.on('connect', () => socket.emit('room:join', { roomId }));
  socket.on('room:state', (room: RoomRecord) => {
    if (room.status !== 'waiting') return;
    const own = room.players.find(({ userUuid }) => userUuid === player.id);
    const isFull = room.players.length === playersInMatch;
    if (!own?.isReady) socket.emit('room:ready', { roomId });
    else if (room.ownerId === player.id && room.canStart && isFull && !isStarting) {
      isStarting = true;
      socket.emit('room:start-game', { roomId });
    }
  });
  socket.on('room:game-started', (message: RoomGameStartedMessage) => {
    matchId = message.matchId;
    isStarting = false;
    socket.emit('game:client-ready', { roomId, matchId });
  });
  socket.on('game:snapshot', (snapshot: GameSnapshotMessage) => {
    const at = performance.now();
    // The first snapshot of a match only sets the time to count from. Otherwise the pause between
    // two matches would count as a gap.
    if (last.matchId === snapshot.matchId) gaps.add(at - last.at);
    last = { matchId: snapshot.matchId, at };
  });
  // Each player begins at a random moment within the 50 ms, so that the inputs are spread out
  // instead of arriving in bursts.
  setTimeout(() => {
    setInterval(() => {
      // Nothing is sent before the first match. Afterwards the last id stays in use until the next
      // match begins.
      if (!matchId) return;
      // The heading turns by at most half a radian for each input, and sine and cosine give a move
      // of length 1.
      direction += Math.random() - 0.5;
      seq += 1;
      const move = { moveX: Math.sin(direction), moveY: Math.cos(direction) };
      // Volatile messages are dropped while the connection is not ready, so old inputs do not pile
      // up and arrive late.
      socket.volatile.emit('game:input', { roomId, matchId, seq, ...move, aimX: 0, aimY: 0, fire: false });
    }, inputMs);
  }, Math.random() * inputMs);
}

async function playAll({ players, privateKey, url }: RealtimeJob) {
  const device = createDevice(privateKey);
  const seated = players.map(({ id, token }) => createPlayer({ url }, { token, user: { id } }, device));
  for (let first = 0; first < seated.length; first += playersInMatch) {
    const [owner, ...guests] = seated.slice(first, first + playersInMatch);
    if (!owner) return;
    const game = await findGame(owner, 'volleyball');
    const { id } = (await owner.call<RoomRecord>('POST', `/games/${game.id}/rooms`, {})).body;
    for (const guest of guests) await guest.call('POST', `/rooms/${id}/join`, {});
    for (const player of [owner, ...guests]) sit(player, id);
  }
}

process.once('message', async (message) => {
  // Added while the job is being delivered, so it hears only the later messages. It must not wait
  // for playAll: realtime.ts asks for reports while the matches are still being set up.
  process.on('message', () => process.send?.({ gaps: gaps.take() }));
  await playAll(jobShape.parse(message));
});
// Without this, open sockets and timers would keep the process alive after realtime.ts has gone.
process.on('disconnect', () => process.exit());
