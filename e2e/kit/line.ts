import { connect, createServer, type Socket } from 'node:net';

/** How a line carries data; the defaults are those of a perfect one. */
export interface LineQuality {
  /** Milliseconds each way. */
  latency: number;
  /** Milliseconds by which single pieces of data come later than that, at most. */
  jitter: number;
  /** Bytes a second each way, shared by all connections. */
  rate: number;
}

const perfect: LineQuality = { latency: 0, jitter: 0, rate: Number.POSITIVE_INFINITY };

interface Side {
  from: Socket;
  to: Socket;
  /** When the last piece of this direction arrives: none may overtake another. */
  arrivesAt: number;
}

interface Connection {
  sides: Side[];
  /** Nothing passes any more, in either direction, and neither end is told. */
  isDead: boolean;
}

/**
 * A TCP proxy that gives a phone a bad line to the server: open the page at `url`. Runs in the test's process, so that a
 * test can change the line at any moment.
 */
export async function openLine(serverUrl: string, quality: Partial<LineQuality> = {}) {
  const target = new URL(serverUrl);
  const targetPort = Number(target.port || 80);
  const connections = new Set<Connection>();
  let current: LineQuality = { ...perfect, ...quality };
  /** When the data sent so far have passed the slowest part of the line, one entry for each direction. */
  const busyUntil = [0, 0];
  let isStalled = false;
  let resume: (() => void)[] = [];

  /** Resolves at once unless the line is stalled. */
  const untilMoving = () =>
    isStalled ? new Promise<void>((resolve) => resume.push(resolve)) : Promise.resolve();

  function carry(connection: Connection, side: Side, direction: 0 | 1) {
    const { from, to } = side;
    let last = Promise.resolve();
    /** Keeps the order of the pieces, whatever their delays. */
    const later = (bytes: number, act: () => void) => {
      const now = Date.now();
      const passedAt = Math.max(now, busyUntil[direction]!) + (bytes / current.rate) * 1000;
      busyUntil[direction] = passedAt;
      const arrivesAt = passedAt + current.latency + Math.random() * current.jitter;
      side.arrivesAt = Math.max(side.arrivesAt, arrivesAt);
      const wait = new Promise<void>((resolve) => setTimeout(resolve, side.arrivesAt - now));
      last = Promise.all([last, wait]).then(async () => {
        await untilMoving();
        if (!connection.isDead) act();
      });
    };
    from.on('data', (data) => {
      // As on a real line, the sender can fill only the buffers on the way.
      if (current.rate < Number.POSITIVE_INFINITY) {
        from.pause();
        setTimeout(() => from.resume(), (data.length / current.rate) * 1000);
      }
      later(data.length, () => to.destroyed || to.write(data));
    });
    from.on('end', () => later(0, () => to.end()));
    from.on('error', () => later(0, () => to.destroy()));
    from.on('close', () => later(0, () => to.destroy()));
  }

  const proxy = createServer({ allowHalfOpen: true }, (phone) => {
    const server = connect({ port: targetPort, host: target.hostname, allowHalfOpen: true });
    for (const socket of [phone, server]) socket.setNoDelay(true);
    const up: Side = { from: phone, to: server, arrivesAt: 0 };
    const down: Side = { from: server, to: phone, arrivesAt: 0 };
    const connection: Connection = { sides: [up, down], isDead: false };
    connections.add(connection);
    server.on('close', () => connections.delete(connection));
    // A real connection begins with a round trip before the phone may send.
    up.arrivesAt = Date.now() + 3 * current.latency;
    carry(connection, up, 0);
    carry(connection, down, 1);
  });
  const accept = (port: number) => new Promise<void>((resolve) => proxy.listen(port, '127.0.0.1', resolve));
  await accept(0);
  const address = proxy.address();
  if (typeof address !== 'object' || !address) throw new Error('The proxy has no port');

  const line = {
    url: `http://127.0.0.1:${address.port}`,
    /** Holds for what is sent from now on. */
    change(next: Partial<LineQuality>) {
      current = { ...current, ...next };
    },
    /** Like a change from Wi-Fi to mobile data: open connections go dead without being closed, new ones work. */
    changeSilently() {
      for (const connection of connections) connection.isDead = true;
    },
    /** Nothing passes until `move`, then everything does. New connections are accepted but stay silent. */
    stall() {
      isStalled = true;
    },
    move() {
      isStalled = false;
      const waiting = resume;
      resume = [];
      for (const go of waiting) go();
    },
    /** Ends all connections as by a router that has forgotten them. */
    reset() {
      for (const { sides } of connections) for (const { from } of sides) from.resetAndDestroy();
    },
    /** New connections are refused until `accept`. */
    refuse: () => proxy.close(),
    accept: () => accept(address.port),
    /** No network for this time: open connections are dead, new ones are refused. */
    async breakFor(milliseconds: number) {
      line.changeSilently();
      line.refuse();
      await new Promise((resolve) => setTimeout(resolve, milliseconds));
      await line.accept();
    },
    async close() {
      line.move();
      line.reset();
      await new Promise((resolve) => proxy.close(resolve));
    },
  };
  return line;
}

export type Line = Awaited<ReturnType<typeof openLine>>;
