// Load generator of me.ts, one of several processes: signs its proofs first, then sends them one after another.
import { Agent, get } from 'node:http';
import { z } from 'zod';
import { createDevice } from '../testPlayer.ts';

const connections = 32;
const jobShape = z.object({
  port: z.number(),
  token: z.string(),
  privateKey: z.string(),
  proofs: z.number(),
});

// The first message is the job. Later ones are orders, heard by the listener that is added at the
// end.
process.once('message', (message) => {
  const { port, privateKey, proofs, token } = jobShape.parse(message);
  const device = createDevice(privateKey);
  const waiting = Array.from({ length: proofs }, () => device.prove());
  const agent = new Agent({ keepAlive: true, maxSockets: connections });
  let answered = 0;
  let refused = 0;

  // Sends one request and calls itself when the answer has ended, so each chain has one request
  // under way. Each proof is used once, and a chain stops when none is left.
  function send() {
    const proof = waiting.pop();
    if (!proof) return;
    const headers = { Authorization: `Bearer ${token}`, 'x-pop': proof };
    get({ host: '127.0.0.1', port, path: '/api/auth/me', headers, agent }, (answer) => {
      // An unread body would never end, and its connection would not be free again.
      answer.resume();
      answer.on('end', () => {
        if (answer.statusCode === 200) answered += 1;
        else refused += 1;
        send();
      });
    });
  }

  process.on('message', (order) => {
    // Reports the totals so far. Any other message starts 32 chains.
    if (order === 'count') return void process.send?.({ answered, refused });
    for (let connection = 0; connection < connections; connection += 1) send();
  });
  process.send?.('ready');
});
