/*
 * Loads the shop's page through a dynamic import, apart from this module.
 */
import { pageOnDemand } from '#ui/onDemand.tsx';

export const ShopPage = pageOnDemand(() => import('./store/Store.tsx').then((module) => module.Store));
