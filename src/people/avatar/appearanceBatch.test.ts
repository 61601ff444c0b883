/*
 * Checks how appearance requests are grouped, answered and rejected, with the REST call replaced
 * by a mock. The batch timer is real, so each test waits for the window to pass.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { postSubscriptionsStatus } from '#core/rest/payments.ts';
import { requestUserAppearance } from './appearanceBatch.ts';

vi.mock('#core/rest/payments.ts', () => ({ postSubscriptionsStatus: vi.fn() }));
const post = vi.mocked(postSubscriptionsStatus);

beforeEach(() => {
  post.mockReset();
  // Only "rich" has a subscription and a selection. "poor" is absent from the selections, which
  // exercises the fallback to null.
  post.mockImplementation(async (_, userIds) => ({
    statuses: Object.fromEntries(userIds.map((id) => [id, id === 'rich'])),
    avatarFrameSelections: { rich: 'avatar_frame_ice' },
  }));
});

test('avatars that appear together share one request per session', async () => {
  const answers = await Promise.all([
    requestUserAppearance('token', 'rich'),
    requestUserAppearance('token', 'poor'),
    requestUserAppearance('token', 'rich'),
    requestUserAppearance('other', 'poor'),
  ]);

  // The repeated "rich" is sent once yet answered twice, and each token gets a call of its own.
  expect(post.mock.calls).toEqual([
    ['token', ['rich', 'poor']],
    ['other', ['poor']],
  ]);
  const rich = { hasSubscription: true, frameSelection: 'avatar_frame_ice' };
  const poor = { hasSubscription: false, frameSelection: null };
  expect(answers).toEqual([rich, poor, rich, poor]);
});

test('a failed batch fails its own requests only, and the next one is sent anew', async () => {
  // Only the first call fails. It belongs to "token", whose request was queued first.
  post.mockRejectedValueOnce(new Error('offline'));
  const [failed, answered] = await Promise.allSettled([
    requestUserAppearance('token', 'poor'),
    requestUserAppearance('other', 'poor'),
  ]);
  expect([failed.status, answered.status]).toEqual(['rejected', 'fulfilled']);
  await expect(requestUserAppearance('token', 'poor')).resolves.toMatchObject({ frameSelection: null });
});
