/*
 * Lets administrators list provinces and add, rename and remove their cities. Adding and renaming
 * both end in `save`, which keeps a name from occurring twice in one province.
 */
import { z } from 'zod';
import { Refusal } from '../../refusal.ts';
import { findCity, listCities, provinceOrRefuse, provinces } from '../../seed/places.ts';
import type { City } from '../../store/games.ts';
import type { RouteFamily } from '../api.ts';

const invalidName = 'City name is invalid';
/**
 * Trimming comes first, so the length of 2 to 64 is counted without outer spaces.
 */
const cityName = z.string(invalidName).trim().min(2, invalidName).max(64, invalidName);

export const adminLocations: RouteFamily = (api, { store }) => {
  const cityOrRefuse = (id: string) => {
    const city = store.cities.get(id);
    if (!city) throw new Refusal('City not found', 404);
    return city;
  };

  function save(city: City) {
    const namesake = findCity(store, city.provinceId, city.name);
    // A city saved under its present name finds itself, so the ids are compared; another city with
    // that name is a conflict.
    if (namesake && namesake.id !== city.id) throw new Refusal('این شهر در فهرست هست.', 409);
    store.cities.put(city);
    return { id: Number(city.id), name: city.name };
  }

  api.admin('GET', '/admin/locations/provinces', () => [...provinces]);
  api.admin('GET', '/admin/locations/provinces/:provinceId/cities', ({ param }) =>
    listCities(store, provinceOrRefuse(param('provinceId')).id),
  );
  api.admin('POST', '/admin/locations/cities', ({ body }) => {
    const { name, provinceId } = body(z.object({ provinceId: z.number('Invalid province'), name: cityName }));
    // Ids are stored as text but compared as numbers: after `9` and `10` comes `11`. The 0 makes
    // the first city of an empty store `1`.
    const lastId = Math.max(0, ...[...store.cities.all()].map(({ id }) => Number(id)));
    return save({ id: String(lastId + 1), provinceId: provinceOrRefuse(String(provinceId)).id, name });
  });

  /** The profiles of its people hold the city's name, so they change too. */
  api.admin('PATCH', '/admin/locations/cities/:cityId', ({ body, param }) => {
    const city = cityOrRefuse(param('cityId'));
    const { name } = body(z.object({ name: cityName }));
    const province = provinceOrRefuse(String(city.provinceId)).name;
    return store.change(() => {
      // Profiles are matched by province as well, as cities in two provinces may share a name. The
      // users are copied to an array first, because the loop writes to the store that it reads.
      for (const user of [...store.users.all()]) {
        if (user.province === province && user.city === city.name) store.users.put({ ...user, city: name });
      }
      return save({ ...city, name });
    });
  });
  api.admin('DELETE', '/admin/locations/cities/:cityId', ({ param }) => {
    store.cities.delete(cityOrRefuse(param('cityId')).id);
    return {};
  });
};
