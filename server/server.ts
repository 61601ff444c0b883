/*
 * Builds the running server out of its parts and takes it down again. startServer locks the data
 * folder, migrates and opens the store, and attaches socket.io to Fastify's HTTP server.
 * createContext then bundles the shared services into one object, which the routes, the channel
 * and the background jobs receive. Seeding comes before the routes are set up, and the port opens
 * last, so no client meets a half-built server. The returned close ends with the store and the
 * folder's lock.
 */
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import multipart from '@fastify/multipart';
import Fastify from 'fastify';
import { Server } from 'socket.io';
import type { PresenceMessage } from '#rules/channel/social.ts';
import type { UserId } from '#rules/records/ids.ts';
import { socketEvents } from '#rules/socketEvents.ts';
import { createAlarms } from './alarms.ts';
import { createApi } from './api/api.ts';
import { routeFamilies } from './api/families.ts';
import { refuseBadRequests } from './api/refusals.ts';
import { createSessions } from './auth/sessions.ts';
import { startFakeRooms } from './bots/fakeRooms.ts';
import { createBotMemory, forgetLeftBots } from './bots/flow/memory.ts';
import { createPatternSearch } from './bots/flow/patternSearch.ts';
import { startGuests } from './bots/guests.ts';
import { createMoveSearch } from './bots/moveSearch.ts';
import { createMessenger, openChannel } from './channel/channel.ts';
import type { ChannelServer } from './channel/connection.ts';
import { channelFamilies } from './channel/events.ts';
import { createPresence } from './channel/presence.ts';
import { createVoiceSeats } from './channel/voiceSeats.ts';
import type { ServerContext } from './context.ts';
import { serveMedia } from './files/media.ts';
import { servePage } from './files/page.ts';
import { serveUploads } from './files/serveUploads.ts';
import { createUploads } from './files/uploads.ts';
import { lockFolder, openFolder } from './lock.ts';
import { certificateFor, findNetworkAddress, listen, silenceMs } from './network.ts';
import type { ServerOptions } from './options.ts';
import { connectOutside, type Outside } from './outside/outside.ts';
import { serveTestGateway } from './outside/testGateway.ts';
import { takeAdminGrants } from './players/admins.ts';
import { createLive } from './realtime/live.ts';
import { archiveClosedChats } from './rooms/closedChats.ts';
import { resumeRooms } from './rooms/connection.ts';
import { createMemberships } from './rooms/memberships.ts';
import { seed } from './seed/seed.ts';
import { followRelease } from './settings.ts';
import { startOrderExpiry } from './shop/payments.ts';
import { friendIdsOf } from './social/friends.ts';
import { migrate } from './store/migrate.ts';
import { databasePath, openStore, type Store } from './store.ts';
import { makeTrouble } from './trouble.ts';

/**
 * Resolved against this module and not the working directory, so the server finds its builds
 * wherever it is started from.
 */
const builds = fileURLToPath(new URL('../build', import.meta.url));

export interface RunningServer {
  /**
   * Read from the listener, so it is known once listening has begun.
   */
  port: number;
  /** HTTPS address for phones of the local network; null when they cannot connect. */
  phoneAddress: string | null;
  context: ServerContext;
  close(): Promise<void>;
}

/**
 * The entries of `outside` are spread over the real connections, so a caller can replace a single
 * one, such as verifyPurchase, and keep the rest.
 */
function createContext(
  options: ServerOptions,
  store: Store,
  io: ChannelServer,
  outside: Partial<Outside>,
): ServerContext {
  // Alarms, sessions, presence and uploads take this same clock, and the context passes it on, so
  // code that calls context.now agrees with them about the time.
  const now = Date.now;
  const alarms = createAlarms(now);
  // Taken apart before the context exists, because sessions need closeConnections and the presence
  // news below needs tellStaff and tellUsers.
  const { closeConnections, stream, tellStaff, tellUser, tellUsers } = createMessenger(io);
  // Friends are looked up for each piece of news, so a friendship made or ended since the last one
  // counts at once.
  const tellPresence = (userId: UserId, news: PresenceMessage) => {
    tellStaff(socketEvents.socialPresence, news);
    tellUsers(friendIdsOf(store, userId), socketEvents.socialPresence, news);
  };
  return {
    options,
    store,
    io,
    now,
    random: Math.random,
    sessions: createSessions(store, options.dataFolder, now, closeConnections),
    presence: createPresence(store, alarms, now, tellPresence),
    uploads: createUploads(store, options.dataFolder, now),
    outside: { ...connectOutside(options, store), ...outside },
    memberships: createMemberships(store),
    alarms,
    moveSearch: createMoveSearch(),
    botMemory: createBotMemory(),
    patternSearch: createPatternSearch(),
    voice: createVoiceSeats(store),
    live: createLive(),
    tellUser,
    tellUsers,
    stream,
    tellStaff,
  };
}

/**
 * Deletes directly at the start and then every 86,400,000 ms, which is 24 hours. The method is
 * handed over without its object, so it must not depend on `this`.
 */
function deleteSessionsDaily({ alarms, sessions }: ServerContext) {
  sessions.deleteLongEnded();
  alarms.repeat('ended sessions', 86_400_000, sessions.deleteLongEnded);
}

/** One process and one port for the page, REST calls, socket.io, media and uploads. */
export async function startServer(
  options: ServerOptions,
  outside: Partial<Outside> = {},
): Promise<RunningServer> {
  // The lock is taken before the database is migrated or opened and given back as the last step of
  // close, so it covers the whole time in which the file is in use.
  openFolder(options.dataFolder);
  const unlock = lockFolder(options.dataFolder);
  const path = databasePath(options.dataFolder);
  // Works on the path and not on a store, since it must be done before openStore opens the same
  // file.
  migrate(path);
  const store = openStore(path);
  const app = Fastify({
    connectionTimeout: silenceMs,
    // Fastify calls this for requests that fail before routing, such as a URL with broken
    // percent-encoding. After hijack it leaves the reply alone, so the answer is written to the
    // raw response.
    frameworkErrors(_error, _request, reply) {
      reply.hijack();
      reply.raw.writeHead(400, { 'Content-Type': 'application/json' }).end('{"message":"Invalid request"}');
    },
  });
  const io: ChannelServer = new Server(app.server, {
    serveClient: false,
    // Bytes of one message, or of all that a client sends in one request. The longest are offers of the voice chat.
    maxHttpBufferSize: 256 * 1024,
    // Both ends detect a dead connection within 25 seconds.
    pingInterval: 10_000,
    pingTimeout: 15_000,
  });
  const context = createContext(options, store, io, outside);

  // Must finish before players can sign in: the bots are seeded when the support account is the
  // only user, and an earlier player would make that count 2.
  await seed(context);
  takeAdminGrants(context);
  followRelease(store);
  refuseBadRequests(app, options);
  if (options.trouble) makeTrouble(app, options.trouble);
  await app.register(multipart);
  // A scope of its own: hooks that are added to it do not reach the page, media and uploads
  // outside.
  await app.register(
    async (scope) => {
      const api = createApi(scope, context);
      for (const family of routeFamilies) family(api, context);
    },
    { prefix: '/api' },
  );
  await serveMedia(app, join(builds, 'media'));
  await serveUploads(app, context);
  await app.register(async (scope) => serveTestGateway(scope, context));
  const phoneAddress = options.host === '0.0.0.0' ? findNetworkAddress() : null;
  await servePage(app, builds, phoneAddress);
  openChannel(context, channelFamilies);
  archiveClosedChats(store);
  resumeRooms(context);
  startGuests(context);
  forgetLeftBots(context);
  startFakeRooms(context);
  startOrderExpiry(context);
  deleteSessionsDaily(context);
  // Since app.listen is not used, the plugins and routes have to be completed here before the raw
  // HTTP server starts to listen.
  await app.ready();
  const certificate = phoneAddress ? await certificateFor(store, phoneAddress, context.now()) : null;
  const listener = await listen(app.server, options, certificate);

  return {
    port: listener.port,
    phoneAddress,
    context,
    // The order matters: the listener goes first, then the alarms and searches, then the sockets
    // and the HTTP app. The store outlasts them because they may still use it, and the lock
    // outlasts the store so that the folder is not released while its database is open.
    async close() {
      listener.close();
      context.alarms.close();
      context.live.close();
      await context.moveSearch.close();
      await context.patternSearch.close();
      context.uploads.close();
      await io.close();
      context.presence.close();
      await app.close();
      store.close();
      unlock();
    },
  };
}
