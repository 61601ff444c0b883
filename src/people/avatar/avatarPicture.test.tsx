// @vitest-environment jsdom
import { act } from 'react';
import { createRoot, type Root } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import {
  type AvatarResolveResult,
  isAvatarUrlKnownMissing,
  peekCachedAvatarUrl,
  resolveAvatarDisplayUrl,
} from '#core/avatarCache.ts';
import { DELETED_HOST_MEDIA_URL } from '#core/hostMedia.ts';
import { defaultAvatarUrl, useAvatarPicture } from './avatarPicture.ts';

vi.mock('#core/avatarCache.ts', () => ({
  isAvatarUrlKnownMissing: vi.fn(() => false),
  peekCachedAvatarUrl: vi.fn(() => null),
  peekLastAvatarUrlForUser: vi.fn(() => null),
  rememberAvatarUrlForUser: vi.fn(),
  resolveAvatarDisplayUrl: vi.fn(),
}));
vi.mock('#core/hostMedia.ts', async (original) => ({
  ...(await original<typeof import('#core/hostMedia.ts')>()),
  getAvatarPreviewUrl: (field: string | null) => field && `${field}?small`,
}));
vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

let root: Root;
let image: HTMLImageElement;

function Avatar({ field }: { field: string | null }) {
  const { shown, handleError } = useAvatarPicture(field, 'user');
  return <img src={shown} alt="" onError={handleError} />;
}

async function show(field: string | null) {
  await act(async () => root.render(<Avatar field={field} />));
  const element = document.querySelector('img');
  if (!element) throw new Error('Nothing is drawn');
  image = element;
}

const fail = () => act(async () => image.dispatchEvent(new Event('error')));
const wait = (time: number) => act(() => vi.advanceTimersByTimeAsync(time));

beforeEach(() => {
  vi.useFakeTimers();
  document.body.innerHTML = '<div></div>';
  root = createRoot(document.body.children[0] as HTMLDivElement);
  vi.mocked(resolveAvatarDisplayUrl).mockImplementation(async (url) => ({
    status: 'ok',
    displayUrl: `blob:${url}`,
  }));
});
afterEach(async () => {
  await act(async () => root.unmount());
  vi.clearAllMocks();
  vi.useRealTimers();
});

test('a picture that keeps failing is tried small and whole three times before the default one', async () => {
  await show('https://host/a.png');
  const tried = [image.src];
  for (const pause of [0, 400, 0, 800, 0]) {
    await fail();
    if (pause > 0) {
      await wait(pause - 1);
      expect(image.src).toBe(tried.at(-1));
      await wait(1);
    }
    tried.push(image.src);
  }
  const [small, whole] = ['blob:https://host/a.png?small', 'blob:https://host/a.png'];
  expect(tried).toEqual([small, whole, small, whole, small, whole]);
  await fail();
  expect(image.src).toContain(defaultAvatarUrl);
  await fail();
  await wait(5000);
  expect(image.src).toContain(defaultAvatarUrl);
});

test('after a broken picture, the next one that is broken gives way to the default one too', async () => {
  for (const field of ['https://host/a.png', 'https://host/b.png']) {
    await show(field);
    for (let errors = 0; errors < 6; errors += 1) {
      await fail();
      await wait(1000);
    }
    expect(image.src).toContain(defaultAvatarUrl);
  }
});

test('a new picture replaces the old one only when it is there', async () => {
  await show('https://host/old.png');
  const old = image.src;
  let answer = (_: AvatarResolveResult) => {};
  vi.mocked(resolveAvatarDisplayUrl).mockReturnValueOnce(
    new Promise((resolve) => {
      answer = resolve;
    }),
  );
  await show('https://host/new.png');
  expect(image.src).toBe(old);
  await act(async () => answer({ status: 'ok', displayUrl: 'blob:new' }));
  expect(image.src).toBe('blob:new');
});

test('a late answer for an earlier picture is dropped', async () => {
  let answer = (_: AvatarResolveResult) => {};
  vi.mocked(resolveAvatarDisplayUrl).mockReturnValueOnce(
    new Promise((resolve) => {
      answer = resolve;
    }),
  );
  await show('https://host/first.png');
  await show('https://host/second.png');
  await act(async () => answer({ status: 'ok', displayUrl: 'blob:first' }));
  expect(image.src).toBe('blob:https://host/second.png?small');
});

test('without a picture nobody is asked, and a deleted one shows the placeholder at once', async () => {
  await show(null);
  expect(image.src).toContain(defaultAvatarUrl);
  expect(resolveAvatarDisplayUrl).not.toHaveBeenCalled();
  vi.mocked(isAvatarUrlKnownMissing).mockReturnValue(true);
  await show('https://host/gone.png');
  expect(image.src).toContain(DELETED_HOST_MEDIA_URL);
  expect(resolveAvatarDisplayUrl).not.toHaveBeenCalled();
  expect(peekCachedAvatarUrl).not.toHaveBeenCalled();
});
