// @vitest-environment jsdom
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { toastStore } from '#core/messages/toastStore.ts';
import { ApiError } from '#core/rest/apiError.ts';
import { untilAnswered } from './untilAnswered.ts';

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

/**
 * Status 0 leads to another try, unlike the 409 below.
 */
const lost = new ApiError('ارتباط با سرور قطع است.', 0);
const told = () => toastStore.getState().toasts.map(({ message }) => message);

it('asks again without a network, and says so once when it takes long', async () => {
  const call = vi.fn<() => Promise<string>>().mockRejectedValue(lost);
  const answer = untilAnswered(call);
  // Calls at 0, 1000 and 2000 ms make three failures, one short of the four after which the user
  // is told.
  await vi.advanceTimersByTimeAsync(2500);
  expect(told()).toEqual([]);
  // The fourth failure comes at 3000 ms, and the many after it must add no second toast.
  await vi.advanceTimersByTimeAsync(10_000);
  expect(told()).toEqual([lost.message]);
  call.mockResolvedValue('room');
  // The clock stands at 12500 ms, so this reaches the call at 13000 ms, which succeeds.
  await vi.advanceTimersByTimeAsync(1000);
  expect(await answer).toBe('room');
});

it.each([
  ['the server refuses', new ApiError('Room is full', 409), true],
  ['nobody waits any more', lost, false],
])('gives up when %s', async (_, error, isWanted) => {
  const call = vi.fn<() => Promise<string>>().mockRejectedValue(error);
  // The error is thrown before any pause, so the fake clock need not move.
  await expect(untilAnswered(call, () => isWanted)).rejects.toBe(error);
  expect(call).toHaveBeenCalledOnce();
});
