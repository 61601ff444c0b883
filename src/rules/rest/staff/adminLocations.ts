/*
 * Types the staff calls that list provinces and their cities and that add, rename or delete a
 * city; provinces themselves are read-only here.
 */
import type { LocationRecord } from '../../records/account.ts';

export interface AdminLocationRoutes {
  '/admin/locations/provinces': { GET: { answer: LocationRecord[] } };
  '/admin/locations/provinces/:provinceId/cities': { GET: { answer: LocationRecord[] } };
  '/admin/locations/cities': { POST: { body: { provinceId: number; name: string }; answer: LocationRecord } };
  '/admin/locations/cities/:cityId': {
    PATCH: { body: { name: string }; answer: LocationRecord };
    DELETE: { answer: object };
  };
}
