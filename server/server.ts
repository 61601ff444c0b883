import { mkdirSync } from 'node:fs';
import type { AddressInfo } from 'node:net';
import { join } from 'node:path';
import Fastify from 'fastify';
import { Server } from 'socket.io';
import { socketEvents } from '#runtime/rules/socketEvents.ts';
import { createApi } from './api/api.ts';
import { refuseBadRequests } from './api/refusals.ts';
import { routeFamilies } from './api/routes.ts';
import { createSessions } from './auth/sessions.ts';
import { createMessenger, openChannel } from './channel/channel.ts';
import type { ChannelServer } from './channel/connection.ts';
import { channelFamilies } from './channel/events.ts';
import { createPresence } from './channel/presence.ts';
import type { ServerContext } from './context.ts';
import type { ServerOptions } from './options.ts';
import { openStore } from './store.ts';

export interface RunningServer {
  port: number;
  context: ServerContext;
  close(): Promise<void>;
}

/** One process and one port for the page, the REST calls, the channel, media and uploads. */
export async function startServer(options: ServerOptions): Promise<RunningServer> {
  mkdirSync(options.dataFolder, { recursive: true });
  const store = openStore(join(options.dataFolder, 'nuvaro.sqlite'));
  const app = Fastify({ forceCloseConnections: true });
  const io: ChannelServer = new Server(app.server, { serveClient: false });
  const { closeConnections, tellStaff, tellUser } = createMessenger(io);
  const now = Date.now;
  const endings: (() => void | Promise<void>)[] = [];
  const context: ServerContext = {
    options,
    store,
    io,
    now,
    random: Math.random,
    tellStaff,
    tellUser,
    sessions: createSessions(store, now, closeConnections),
    presence: createPresence(store, now, (userId, news) => {
      tellStaff(socketEvents.socialPresence, news);
      for (const { userIds } of store.friendships.find('user', userId)) {
        for (const friendId of userIds)
          if (friendId !== userId) tellUser(friendId, socketEvents.socialPresence, news);
      }
    }),
    whereabouts: new Map(),
    onClose: (stop) => endings.push(stop),
  };

  refuseBadRequests(app, options);
  await app.register(
    async (scope) => {
      const api = createApi(scope, context);
      for (const family of routeFamilies) family(api, context);
    },
    { prefix: '/api' },
  );
  openChannel(context, channelFamilies);
  await app.listen({ port: options.port, host: options.host });

  return {
    port: (app.server.address() as AddressInfo).port,
    context,
    async close() {
      for (const stop of endings) await stop();
      await io.close();
      await app.close();
      context.presence.close();
      store.close();
    },
  };
}
