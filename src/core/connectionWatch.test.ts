// @vitest-environment jsdom
import { EventEmitter } from 'node:events';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { type Channel, canConnect, isConnecting, replaceConnection } from './channel.ts';
import { connectionStore, watchConnection } from './connectionWatch.ts';

// Each test decides what a probe finds, and replacements are only counted.
vi.mock('./channel.ts', () => ({
  canConnect: vi.fn(),
  isConnecting: vi.fn(),
  replaceConnection: vi.fn(),
}));
vi.mock('./rest/idleConnections.ts', () => ({ closeDeadConnections: async () => {} }));

const isLost = () => connectionStore.getState().isLost;
/**
 * Never settles, so the watcher's question stays open and it asks no second one.
 */
const silence = () => new Promise<never>(() => {});
const pass = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds);
let answer: () => Promise<unknown>;
let hear: () => void;
let isHidden = false;
let socket: EventEmitter & { connected: boolean; active: boolean; emitWithAck: () => Promise<unknown> };
let stop: () => void;

/**
 * Ends the previous watcher first, so that two never write to the same store.
 */
function watch(place: 'room' | 'elsewhere') {
  stop?.();
  stop = watchConnection(socket as unknown as Channel, place);
}

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(document, 'hidden', 'get').mockImplementation(() => isHidden);
  vi.mocked(canConnect).mockReset().mockResolvedValue(false);
  // Like a socket that keeps trying: active but not connected means connecting.
  vi.mocked(isConnecting)
    .mockReset()
    .mockImplementation(({ active, connected }) => active && !connected);
  vi.mocked(replaceConnection).mockReset();
  answer = async () => null;
  socket = Object.assign(new EventEmitter(), {
    connected: true,
    active: true,
    // Keeps the watcher's listener, so that calling hear() acts as an arriving message.
    onAny(listener: () => void) {
      hear = listener;
    },
    offAny: () => {},
    emitWithAck: vi.fn(() => answer()),
  });
  watch('room');
});
afterEach(() => {
  // Also sets the shared store back to not lost for the next test.
  stop();
  isHidden = false;
  vi.useRealTimers();
});

it('tells within three seconds that the server is silent, and at once that it is back', async () => {
  await pass(60_000);
  expect(isLost()).toBe(false);
  answer = silence;
  // In a room the limit is 2 quiet ticks and 3 for the answer: 5 ticks of 500 ms, or 2.5 seconds.
  await pass(3000);
  expect(isLost()).toBe(true);
  hear();
  expect(isLost()).toBe(false);
});

it('needs no answers while messages come', async () => {
  answer = silence;
  for (let second = 0; second < 60; second += 1) {
    // At most two ticks fit between two messages, fewer than the five that count as lost.
    await pass(900);
    hear();
    expect(isLost()).toBe(false);
  }
});

it('replaces a dead connection when a new one works, and gives that one time', async () => {
  answer = silence;
  vi.mocked(canConnect).mockResolvedValue(true);
  await pass(3500);
  expect(replaceConnection).toHaveBeenCalledOnce();
  // The replacement came at about 2.8 seconds and doubled the limit to 10 ticks, so the next probe
  // starts only at the end of this wait.
  await pass(4000);
  expect(replaceConnection).toHaveBeenCalledOnce();
  expect(isLost()).toBe(true);
  socket.emit('connect');
  expect(isLost()).toBe(false);
});

it('keeps a connection that speaks again when the network does', async () => {
  answer = silence;
  await pass(10_000);
  vi.mocked(canConnect).mockImplementation(async () => {
    // Speaks within the 300 ms that the watcher waits after a successful probe, so it finds the
    // socket no longer silent.
    setTimeout(hear, 100);
    return true;
  });
  await pass(10_000);
  expect(replaceConnection).not.toHaveBeenCalled();
});

it('leaves the radio alone while the page is hidden, and looks at once when it is shown again', async () => {
  isHidden = true;
  answer = silence;
  vi.mocked(canConnect).mockResolvedValue(true);
  await pass(600_000);
  expect(socket.emitWithAck).not.toHaveBeenCalled();
  isHidden = false;
  // Waking sets the silence to one tick below the limit and ticks at once, which sends the
  // question without waiting for the timer.
  document.dispatchEvent(new Event('visibilitychange'));
  expect(socket.emitWithAck).toHaveBeenCalledOnce();
  await pass(2500);
  expect(replaceConnection).toHaveBeenCalledOnce();
});

it('waits for the next connection after a disconnect, but not after a refusal', async () => {
  socket.connected = false;
  await pass(3000);
  expect(isLost()).toBe(true);
  expect(canConnect).toHaveBeenCalled();
  // From here a probe would succeed, so only the inactive socket prevents a replacement.
  vi.mocked(canConnect).mockClear().mockResolvedValue(true);
  socket.active = false;
  await pass(60_000);
  expect(replaceConnection).not.toHaveBeenCalled();
  socket.emit('connect');
  expect(isLost()).toBe(false);
});

it('gives up an attempt to connect without an answer, and the loads of its time if the next one is faster', async () => {
  // Hides the outer stop, which afterEach still calls to end the watcher.
  const stop = vi.spyOn(window, 'stop').mockReset();
  // Connects and drops again between two ticks, so no tick sees the socket connected and the
  // watcher's count of connecting ticks goes on.
  const connect = () => {
    socket.connected = true;
    socket.emit('connect');
    socket.connected = false;
  };
  socket.connected = false;
  await pass(6500);
  expect(replaceConnection).toHaveBeenCalledOnce();
  // On a slow line, the next one has twice the time.
  await pass(11_000);
  expect(replaceConnection).toHaveBeenCalledOnce();
  connect();
  // This attempt took 23 ticks, more than the 12 of the one given up, so the loads go on.
  expect(stop).not.toHaveBeenCalled();
  // The first tick brings the count from 23 to 24 and gives up again. The following attempt
  // connects after 13 ticks, fewer than 24, so the loads are ended.
  await pass(7000);
  expect(replaceConnection).toHaveBeenCalledTimes(2);
  connect();
  expect(stop).toHaveBeenCalledOnce();
});
