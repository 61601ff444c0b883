import type { ServerContext } from '../context.ts';
import { supportAccount } from '../social/support.ts';
import { renewFaces, seedBots } from './bots.ts';
import { readFaces } from './faces.ts';
import { seedCastle, seedGames } from './games.ts';
import { seedCities } from './places.ts';

/** Fills empty collections, so an interrupted first start is completed by the next. */
export async function seed(context: ServerContext) {
  const { store, uploads } = context;
  store.change(() => {
    seedGames(store);
    if (store.castleUpgrades.size === 0) seedCastle(store);
    if (store.cities.size === 0) seedCities(store);
  });
  const support = supportAccount(context);
  if (!support.avatarUrl) {
    const picture = (await readFaces()).get('support');
    if (picture)
      store.users.put({ ...support, avatarUrl: await uploads.save(picture, 'image', 'avatar', support.id) });
  }
  // Staff may delete all bots: only the support account is older than them.
  if (store.users.size === 1) await seedBots(context);
  else await renewFaces(context);
}
