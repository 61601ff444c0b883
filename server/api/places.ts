/*
 * Lists provinces and the cities of one of them, without a sign-in.
 */
import { Refusal } from '../refusal.ts';
import { listCities, provinces } from '../seed/places.ts';
import type { RouteFamily } from './api.ts';

export const places: RouteFamily = (api, { store }) => {
  api.anyone('GET', '/locations/provinces', () => provinces);
  api.anyone('GET', '/locations/provinces/:provinceId/cities', ({ param }) => {
    // Ids are compared as text because a path parameter is a string; "abc" simply finds nothing
    // and ends in the 404.
    const province = provinces.find(({ id }) => String(id) === param('provinceId'));
    if (!province) throw new Refusal('Invalid province', 404);
    return listCities(store, province.id);
  });
};
