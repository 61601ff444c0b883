/*
 * Registers routes for players and for visitors without an account. A profile is assembled on
 * request from the user record, the game scores and the owned items; two small routes mark
 * progress on the caller's own record; the rest are open reads of places, health and settings.
 */
import { z } from 'zod';
import { findCatalogueItem } from '#rules/items.ts';
import type { PublicProfile } from '#rules/records/account.ts';
import { hasSubscription, personRecord, referredUserOrRefuse } from '../players/account.ts';
import { ageOn } from '../players/persianDate.ts';
import { listCities, provinceOrRefuse, provinces } from '../seed/places.ts';
import { readSettings } from '../settings.ts';
import { itemEffect } from '../shop/items.ts';
import type { User } from '../store/accounts.ts';
import type { RouteFamily } from './api.ts';

export const users: RouteFamily = (api, context) => {
  const { now, store } = context;

  // Names its fields one by one, so a new field of the stored user stays private until it is added
  // here or in personRecord.
  function publicProfile(user: Readonly<User>): PublicProfile {
    // A score whose game is gone from the store yields an empty array, which flatMap drops.
    const gameLevels = store.gameScores.find('user', user.id).flatMap(({ gameId, score }) => {
      const game = store.games.get(gameId);
      return game ? [{ id: game.id, slug: game.slug, name: game.name, score }] : [];
    });
    // Items missing from the catalogue drop out likewise; two rows of the same item give two
    // entries.
    const inventory = store.ownedItems.find('user', user.id).flatMap(({ itemId }) => {
      const item = findCatalogueItem(itemId);
      return item ? [itemEffect(store, item)] : [];
    });
    return {
      ...personRecord(user),
      age: ageOn(user.birthDateShamsi, now()),
      bio: user.bio,
      xp: user.xp,
      castleLevel: user.castleLevel,
      xpMinerLevel: user.xpMinerLevel,
      gemMinerLevel: user.gemMinerLevel,
      role: user.role,
      hasActiveSubscription: hasSubscription(user, now()),
      gameLevels: gameLevels.sort((a, b) => b.score - a.score),
      inventory,
    };
  }

  api.user('GET', '/users/:idOrHandle/profile', ({ param }) =>
    publicProfile(referredUserOrRefuse(store, param('idOrHandle'))),
  );

  api.user('PATCH', '/users/me/changelog-version', ({ body, user }) => {
    const { version } = body(z.object({ version: z.string().max(32) }));
    // Writes the whole record back with one field replaced.
    store.users.put({ ...user, lastChangelogVersion: version });
    return { lastChangelogVersion: version };
  });

  api.user('PATCH', '/users/me/app-tutorial', ({ user }) => {
    store.users.put({ ...user, hasCompletedAppTutorial: true });
    return {};
  });

  api.anyone('GET', '/locations/provinces', () => provinces);
  // The province is resolved first, so an unknown id is refused instead of giving an empty list.
  api.anyone('GET', '/locations/provinces/:provinceId/cities', ({ param }) =>
    listCities(store, provinceOrRefuse(param('provinceId')).id),
  );

  api.anyone('GET', '/health', ({ reply }) => {
    reply.header('Access-Control-Allow-Origin', '*');
    return { status: 'ok' };
  });
  api.anyone('GET', '/settings', ({ reply }) => {
    // Keeps browsers from storing the answer, so each request reads the current settings.
    reply.header('Cache-Control', 'no-store');
    return readSettings(store);
  });
};
