// Makes the calls of reads.ts, one after another.
import { z } from 'zod';
import { createDevice } from '../testPlayer.ts';

export const answerShape = z.object({ status: z.number(), etag: z.string().nullable() });
export const orderShape = z.object({
  url: z.string(),
  privateKey: z.string(),
  token: z.string(),
  path: z.string(),
});

process.on('message', async (message) => {
  const { path, privateKey, token, url } = orderShape.parse(message);
  const headers = { Authorization: `Bearer ${token}`, 'x-pop': createDevice(privateKey).prove() };
  const response = await fetch(`${url}/api${path}`, { headers });
  await response.arrayBuffer();
  process.send?.({ status: response.status, etag: response.headers.get('ETag') });
});
