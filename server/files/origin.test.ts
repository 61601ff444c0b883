/*
 * Checks that upload addresses survive the trip from stored form to a client's origin and back,
 * and how that origin is derived from a request.
 */
import { expect, test } from 'vitest';
import { requestOrigin, showUploads, showUploadsInBytes, storedUploadUrl, storeUploads } from './origin.ts';

test('an address is put in as it is, whatever signs it holds', () => {
  const stored = `${storedUploadUrl('a.png')},${storedUploadUrl('b.png')}`;
  // As a plain replacement string, "$$" would shrink to "$" and "$&" would insert the matched
  // prefix.
  const shown = showUploads(stored, "https://$`$'$&$$");
  expect(shown).toBe("https://$`$'$&$$/uploads/Nuvaro/a.png,https://$`$'$&$$/uploads/Nuvaro/b.png");
  // Persian letters take two bytes each, so offsets counted in characters would cut this text
  // wrongly.
  expect(showUploadsInBytes(Buffer.from(`سلام ${stored}!`), "https://$`$'$&$$").toString()).toBe(
    `سلام ${shown}!`,
  );
  expect(storeUploads(shown, "https://$`$'$&$$")).toBe(stored);
});

// The first listed protocol decides; anything but https or wss falls back to the request's own.
test.each([
  [{}, 'http://a.example:80'],
  [{ 'x-forwarded-proto': 'https' }, 'https://a.example:80'],
  [{ 'x-forwarded-proto': 'https, http' }, 'https://a.example:80'],
  [{ 'x-forwarded-proto': 'javascript' }, 'http://a.example:80'],
])('behind a proxy with %j the page is at %s', (headers, origin) => {
  expect(requestOrigin({ headers, host: 'a.example:80', protocol: 'http' })).toBe(origin);
});
