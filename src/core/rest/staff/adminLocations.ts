/*
 * Reads provinces and their cities and lets staff add, rename and delete cities. Provinces have no
 * call that changes them here.
 */
import { callApi } from '../client.ts';

export const getAdminLocationsProvinces = (token: string) =>
  callApi('GET', '/admin/locations/provinces', { token });

export const getAdminLocationsProvinceCities = (token: string, provinceId: number) =>
  callApi('GET', '/admin/locations/provinces/:provinceId/cities', { token, params: { provinceId } });

/**
 * The province id belongs to the body here, while reading the cities puts it into the path.
 */
export const postAdminLocationsCities = (token: string, body: { provinceId: number; name: string }) =>
  callApi('POST', '/admin/locations/cities', { token, body });

/**
 * Accepts a name only, so it cannot move a city to another province.
 */
export const patchAdminLocationsCity = (token: string, cityId: number, body: { name: string }) =>
  callApi('PATCH', '/admin/locations/cities/:cityId', { token, params: { cityId }, body });

export const deleteAdminLocationsCity = (token: string, cityId: number) =>
  callApi('DELETE', '/admin/locations/cities/:cityId', { token, params: { cityId } });
