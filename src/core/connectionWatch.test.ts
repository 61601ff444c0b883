import { EventEmitter } from 'node:events';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { Channel } from './channel.ts';
import { watchConnection } from './connectionWatch.ts';

const news: boolean[] = [];
let answer: () => Promise<unknown>;
let hear: () => void;
let socket: EventEmitter & { connected: boolean };
let stop: () => void;
const silence = () => new Promise<never>(() => {});

beforeEach(() => {
  vi.useFakeTimers();
  news.length = 0;
  answer = async () => null;
  socket = Object.assign(new EventEmitter(), {
    connected: true,
    onAny(listener: () => void) {
      hear = listener;
    },
    offAny: () => {},
    emitWithAck: vi.fn(() => answer()),
  });
  stop = watchConnection(socket as unknown as Channel, (isLost) => news.push(isLost));
});
afterEach(() => {
  stop();
  vi.useRealTimers();
});

it('tells within three seconds that the server is silent, and at once that it is back', async () => {
  await vi.advanceTimersByTimeAsync(60_000);
  expect(news).toEqual([]);
  answer = silence;
  await vi.advanceTimersByTimeAsync(3000);
  expect(news).toEqual([true]);
  hear();
  expect(news).toEqual([true, false]);
});

it('needs no answers while messages come', async () => {
  answer = silence;
  for (let second = 0; second < 60; second += 1) {
    await vi.advanceTimersByTimeAsync(900);
    hear();
  }
  expect(news).toEqual([]);
});

it('waits for the next connection after a disconnect', async () => {
  socket.connected = false;
  await vi.advanceTimersByTimeAsync(3000);
  expect(news).toEqual([true]);
  socket.emit('connect');
  expect(news).toEqual([true, false]);
});
