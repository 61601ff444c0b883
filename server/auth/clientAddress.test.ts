import { expect, test } from 'vitest';
import { clientAddress } from './clientAddress.ts';

// The last rows show IPv6 cut to three groups, lower case and without leading zeros: 04f8 becomes
// 4f8.
test.each<[string, string | undefined, string | null]>([
  ['5.6.7.8', undefined, '5.6.7.8'],
  ['::ffff:5.6.7.8', undefined, '5.6.7.8'],
  // Only a proxy's word counts, and of it only what the proxy itself has added.
  ['5.6.7.8', '1.1.1.1', '5.6.7.8'],
  ['127.0.0.1', '1.1.1.1, 5.6.7.8', '5.6.7.8'],
  ['::1', '1.1.1.1, 5.6.7.8, 10.0.0.2', '5.6.7.8'],
  ['10.0.0.2', '1.1.1.1,5.6.7.8', '5.6.7.8'],
  ['10.0.0.3', '5.6.7.8', '10.0.0.3'],
  ['127.0.0.1', undefined, null],
  ['127.0.0.1', 'unknown', null],
  ['10.0.0.2', undefined, null],
  ['2A01:4f8::1', undefined, '2a01:4f8:0'],
  ['2a01:04f8:0:7:ffff:1:2:3', undefined, '2a01:4f8:0'],
])('%s with %s counts as %s', (remote, forwarded, counted) => {
  expect(clientAddress(remote, forwarded, ['10.0.0.2'])).toBe(counted);
});
