import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { invalidateAvatarImageCache } from '../avatarCache.ts';
import { getChat, postChatMessages } from './chat.ts';
import { postFriendsRequestAccept } from './friends.ts';
import { getAllGames } from './games.ts';
import { postSubscriptionsStatus } from './payments.ts';
import { getGameRooms, getRoom } from './rooms.ts';
import { postAdminAiSettingsTest } from './staff/adminBots.ts';
import { getAdminSystemConnectivityProbe, getAdminSystemMetrics } from './staff/adminServer.ts';
import { postUploadsAvatarDelete } from './uploads.ts';
import { patchUsersMeAppTutorial } from './users.ts';

vi.mock('../credentials/deviceKey.ts', () => ({ createProofToken: async () => 'h.p.s' }));
vi.mock('../avatarCache.ts', () => ({ invalidateAvatarImageCache: vi.fn() }));
vi.mock('../addresses.ts', async (original) => ({
  ...(await original<typeof import('../addresses.ts')>()),
  API_BASE_URL: 'https://api.test/api',
}));

const fetchMock = vi.fn<typeof fetch>();
const requests = () =>
  fetchMock.mock.calls.map(
    ([url, init]) => `${init?.method} ${String(url).replace('https://api.test/api', '')}`,
  );
const bodies = () => fetchMock.mock.calls.map(([, init]) => init?.body);

beforeEach(() => {
  vi.stubGlobal('fetch', fetchMock);
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
  vi.spyOn(console, 'trace').mockImplementation(() => undefined);
  fetchMock.mockReset().mockImplementation(async () => Response.json({}));
});
afterEach(() => vi.unstubAllGlobals());

describe('requests', () => {
  it('carry a query only when there is something to ask', async () => {
    await getChat('t', 'f1');
    await getChat('t', 'f1', { limit: 30, asSupport: true });
    await getAdminSystemMetrics('t');
    await getAdminSystemMetrics('t', { includeFtp: false });
    expect(requests()).toEqual([
      'GET /chat/f1',
      'GET /chat/f1?limit=30&asSupport=1',
      'GET /admin/system/metrics',
      'GET /admin/system/metrics?includeFtp=0',
    ]);
  });

  it('carry a body only when one is expected', async () => {
    await postAdminAiSettingsTest('t');
    await postChatMessages('t', 'f1', 'hi', { asSupport: false, id: '1' });
    await postFriendsRequestAccept('r1', 't');
    await patchUsersMeAppTutorial('t');
    expect(bodies()).toEqual(['{}', '{"id":"1","message":"hi"}', undefined, undefined]);
    const types = fetchMock.mock.calls.map(([, init]) => new Headers(init?.headers).get('Content-Type'));
    expect(types).toEqual(['application/json', 'application/json', null, 'application/json']);
  });

  it('send an unanswered message once more, with the same id', async () => {
    fetchMock.mockRejectedValueOnce(new TypeError('Failed to fetch'));
    await postChatMessages('t', 'f1', 'hi');
    expect(bodies()).toEqual([expect.stringMatching(/^{"id":"[\da-f-]{36}"/), bodies()[0]]);
    fetchMock.mockReset().mockImplementation(async () => Response.json({}, { status: 502 }));
    await expect(postChatMessages('t', 'f1', 'hi')).rejects.toThrow();
    expect(requests()).toHaveLength(1);
  });

  it('never follow an id to another endpoint', async () => {
    await getRoom('../friends', 't');
    await expect(getRoom('..', 't')).rejects.toThrow('Invalid identifier');
    expect(requests()).toEqual(['GET /rooms/..%2Ffriends']);
  });

  it('of the staff probe outlast the common limit', async () => {
    vi.useFakeTimers();
    fetchMock.mockImplementation(
      (_url, init) =>
        new Promise((_resolve, reject) => {
          init?.signal?.addEventListener('abort', () => reject(init.signal?.reason));
        }),
    );
    const outcome = getAdminSystemConnectivityProbe('t').catch((error: unknown) => error);
    const settled = vi.fn();
    void outcome.then(settled);
    await vi.advanceTimersByTimeAsync(54_999);
    expect(settled).not.toHaveBeenCalled();
    await vi.advanceTimersByTimeAsync(1);
    expect(await outcome).toMatchObject({ message: 'timeout', statusCode: 0 });
    vi.useRealTimers();
  });
});

describe('answers', () => {
  it('of many subscription batches become one', async () => {
    const ids = Array.from({ length: 250 }, (_, index) => `u${index % 210}`);
    fetchMock.mockImplementation(async (_url, init) => {
      const { userIds }: { userIds: string[] } = JSON.parse(String(init?.body));
      return Response.json({ statuses: Object.fromEntries(userIds.map((id) => [id, true])) });
    });
    const { statuses, avatarFrameSelections } = await postSubscriptionsStatus('t', ['', ...ids]);
    expect(Object.keys(statuses)).toHaveLength(210);
    expect(avatarFrameSelections).toEqual({});
    expect(fetchMock).toHaveBeenCalledTimes(3);
    await postSubscriptionsStatus('t', ['']);
    expect(fetchMock).toHaveBeenCalledTimes(3);
  });

  const plain = [{ id: 'a' }, { id: 'b', vip: false }];
  it.each([
    [
      'both lists',
      Response.json([{ id: 'c' }, { id: 'b', vip: true }]),
      [{ id: 'a' }, { id: 'b', vip: true }, { id: 'c' }],
    ],
    ['no VIP right', Response.json({}, { status: 403 }), plain],
  ])('of the games: %s', async (_name, vipAnswer, expected) => {
    fetchMock.mockImplementation(async (url) =>
      String(url).endsWith('true') ? vipAnswer : Response.json(plain),
    );
    expect(await getAllGames('t')).toEqual(expected);
  });

  it('of the games fail with the VIP list', async () => {
    fetchMock.mockImplementation(async (url) =>
      String(url).endsWith('true') ? Response.json({}, { status: 500 }) : Response.json(plain),
    );
    await expect(getAllGames('t')).rejects.toMatchObject({ statusCode: 500 });
  });

  it('of the rooms may be a bare list', async () => {
    fetchMock.mockImplementation(async () => Response.json([{ id: 'r' }]));
    expect(await getGameRooms('g', 't')).toEqual({ rooms: [{ id: 'r' }], capacity: null });
  });

  it('forget a deleted picture only once it is deleted', async () => {
    const picture = 'http://localhost/Nuvaro/profile_upload/a.jpg';
    fetchMock.mockResolvedValueOnce(Response.json({}, { status: 403 }));
    await expect(postUploadsAvatarDelete('t', picture)).rejects.toThrow();
    expect(invalidateAvatarImageCache).not.toHaveBeenCalled();
    await postUploadsAvatarDelete('t', picture);
    expect(vi.mocked(invalidateAvatarImageCache).mock.calls).toEqual([
      [picture],
      [expect.stringContaining('/uploads/image?url=')],
    ]);
  });
});
