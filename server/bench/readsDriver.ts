// Makes the calls of reads.ts, one after another.
import { createDevice } from '../testPlayer.ts';
import { orderShape } from './readsJob.ts';

process.on('message', async (message) => {
  const { path, privateKey, token, url } = orderShape.parse(message);
  const headers = { Authorization: `Bearer ${token}`, 'x-pop': createDevice(privateKey).prove() };
  const response = await fetch(`${url}/api${path}`, { headers });
  // The answer goes back only after the whole body has arrived, so the time that reads.ts measures
  // around the call also covers sending a long list.
  await response.arrayBuffer();
  process.send?.({ status: response.status, etag: response.headers.get('ETag') });
});
