/*
 * Gives the timeout and chat-ban paths one shared shape, so that a change to RestrictionRoute
 * applies to both scopes at once.
 */
import type { RestrictionRequest, RestrictionStatus } from '../../records/staffPeople.ts';

interface RestrictionRoute {
  GET: { answer: RestrictionStatus };
  /** Both scopes return the end as `timeoutUntil`. */
  POST: { body: RestrictionRequest; answer: { timeoutUntil: string } };
  DELETE: { answer: object };
}

export interface AdminRestrictionRoutes {
  '/admin/users/:userId/timeout': RestrictionRoute;
  '/admin/users/:userId/chat-ban': RestrictionRoute;
}
