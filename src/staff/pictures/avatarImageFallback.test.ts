// @vitest-environment jsdom
import type { SyntheticEvent } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { DELETED_HOST_MEDIA_URL, getAvatarPreviewUrl } from '#core/hostMedia.ts';
import { defaultAvatarUrl } from '#people/avatar/avatarPicture.ts';
import { avatarImageFallback } from './avatarImageFallback.ts';

/**
 * The first case joins both addresses in one field. The expected results show that the first
 * address counts, and that its retries use the preview address.
 */
const uploaded = `${location.origin}/uploads/Nuvaro/profile_upload/a.png`;
const elsewhere = 'https://elsewhere.example.org/b.png';

beforeEach(() => void vi.useFakeTimers());
// Removing the images keeps one test's elements out of the next.
afterEach(() => {
  vi.useRealTimers();
  document.body.replaceChildren();
});

/**
 * Each call makes a new image, because the handler keeps its progress in the element's dataset. It
 * has to be in the document, since a retry sets the address only on a connected image.
 */
function showPicture(field: string | null) {
  const image = new Image();
  document.body.append(image);
  image.addEventListener('error', () =>
    avatarImageFallback({ currentTarget: image } as SyntheticEvent<HTMLImageElement>, field),
  );
  return image;
}

test.each([
  [`${uploaded},${elsewhere}`, uploaded, `${getAvatarPreviewUrl(uploaded)}&_=`],
  [elsewhere, elsewhere, `${elsewhere}?_=`],
])('a picture of %s that keeps failing is tried three times more', (field, full, again) => {
  const image = showPicture(field);
  // Errors are dispatched by hand, as jsdom loads no images by default.
  const fail = () => image.dispatchEvent(new Event('error'));
  fail();
  expect(image.src).toBe(full);
  for (const pause of [400, 800, 1200]) {
    fail();
    // One millisecond before the pause ends the full picture is still set. The next one triggers
    // the retry, and the faked clock stands still, so `Date.now()` gives the same number as in the
    // address.
    vi.advanceTimersByTime(pause - 1);
    expect(image.src).toBe(full);
    vi.advanceTimersByTime(1);
    expect(image.src).toBe(again + Date.now());
    fail();
    expect(image.src).toBe(full);
  }
  // The first error brings the placeholder, the second finds the last stage and changes nothing.
  // 5000 ms outlasts the longest pause of 1200 ms, so a fourth retry would show.
  for (let errors = 0; errors < 2; errors += 1) {
    fail();
    vi.advanceTimersByTime(5000);
    expect(image.src).toContain(DELETED_HOST_MEDIA_URL);
  }
});

test('without a picture the default one stands in at once', () => {
  const image = showPicture(null);
  image.dispatchEvent(new Event('error'));
  expect(image.src).toContain(defaultAvatarUrl);
});
