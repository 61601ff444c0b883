/*
 * Shows public profiles and saves what users change about themselves: profile fields, the last
 * changelog version seen and the finished tutorial. A public profile is composed on each request
 * from the user record, game scores and owned items. Changes are written as a whole new user
 * record, built from the one the request came with.
 */
import { z } from 'zod';
import { findCatalogueItem } from '#rules/items.ts';
import type { PublicProfile } from '#rules/records/account.ts';
import { hasSubscription, ownRecord, personRecord, referredUserOrRefuse } from '../players/account.ts';
import { ageOn } from '../players/persianDate.ts';
import { applyProfile, profilePatch } from '../players/profile.ts';
import { itemEffect } from '../shop/items.ts';
import type { User } from '../store/accounts.ts';
import type { RouteFamily } from './api.ts';

export const players: RouteFamily = (api, context) => {
  const { now, store } = context;

  function publicProfile(user: Readonly<User>): PublicProfile {
    // Scores of games that no longer exist are skipped, since there would be no name or slug to
    // show.
    const gameLevels = store.gameScores.find('user', user.id).flatMap(({ gameId, score }) => {
      const game = store.games.get(gameId);
      return game ? [{ id: game.id, slug: game.slug, name: game.name, score }] : [];
    });
    // In the same way, an owned item that has left the catalogue is skipped.
    const inventory = store.ownedItems.find('user', user.id).flatMap(({ itemId }) => {
      const item = findCatalogueItem(itemId);
      return item ? [itemEffect(store, item)] : [];
    });
    // personRecord is spread first, so the fields named after it win where both have one. The game
    // levels are sorted from the highest score down.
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

  api.user('PATCH', '/auth/profile', ({ body, user }) => {
    // The answer is built from the record that put returns, so the client sees its changes and not
    // the state before them.
    const changed = store.users.put(applyProfile(context, user, body(profilePatch)));
    return ownRecord(changed, now());
  });

  api.user('PATCH', '/users/me/changelog-version', ({ body, user }) => {
    const { version } = body(z.object({ version: z.string().max(32) }));
    store.users.put({ ...user, lastChangelogVersion: version });
    return { lastChangelogVersion: version };
  });

  api.user('PATCH', '/users/me/app-tutorial', ({ user }) => {
    store.users.put({ ...user, hasCompletedAppTutorial: true });
    return {};
  });
};
