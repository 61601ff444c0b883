import type { LocationRecord, PublicProfile, ServerSettings } from '../records/account.ts';

/** Profiles of players, and what the app asks for before anybody has signed in. */
export interface UserRoutes {
  '/users/:idOrHandle/profile': { GET: { answer: PublicProfile } };
  '/users/me/changelog-version': {
    PATCH: { body: { version: string }; answer: { lastChangelogVersion: string } };
  };
  '/users/me/app-tutorial': { PATCH: { answer: object } };

  '/health': { GET: { answer: { status: string } } };
  '/settings': { GET: { answer: ServerSettings } };
  '/locations/provinces': { GET: { answer: readonly LocationRecord[] } };
  '/locations/provinces/:provinceId/cities': { GET: { answer: LocationRecord[] } };
}
