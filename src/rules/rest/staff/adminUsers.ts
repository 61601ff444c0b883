import type {
  AdminSubscriptionStatus,
  AdminUserFriends,
  AdminUserItem,
  AdminUserPatch,
  AdminUserRecord,
  BotRecord,
  PresenceDayPage,
  PresencePeaksReport,
  PurchaseRecord,
  ReportRecord,
  RestrictionRequest,
  RestrictionStatus,
} from '../../records/staffPeople.ts';

interface RestrictionRoute {
  GET: { answer: RestrictionStatus };
  /** Both scopes return the end as `timeoutUntil`. */
  POST: { body: RestrictionRequest; answer: { timeoutUntil: string } };
  DELETE: { answer: object };
}

export interface AdminUserRoutes {
  '/admin/users': { GET: { query: { etag?: string }; answer: AdminUserRecord[] } };
  '/admin/users/:userId': {
    PATCH: { body: AdminUserPatch; answer: AdminUserRecord };
    DELETE: { answer: object };
  };
  '/admin/users/:userId/items': { GET: { answer: AdminUserItem[] } };
  '/admin/users/:userId/items/:itemId': { DELETE: { answer: object } };
  '/admin/users/:userId/friends': { GET: { answer: AdminUserFriends } };
  /** Accepts the request on the receiver's behalf. */
  '/admin/users/:userId/friends/requests/:requestId/accept': { POST: { answer: object } };
  '/admin/presence/peaks': { GET: { answer: PresencePeaksReport } };
  /** Without `day` it returns the days with records, "YYYY-MM-DD" in Tehran; with `day` one page of that day. */
  '/admin/users/:userId/presence': {
    GET: { query: { day?: string; before?: string }; answer: { days: string[] } | PresenceDayPage };
  };
  '/admin/users/:userId/bot-ban': { PATCH: { body: { botBanned: boolean }; answer: { botBanned: boolean } } };
  /** Returns the changed record of the user or bot. */
  '/admin/users/:userId/super-vip': {
    PATCH: { body: { superVip: boolean }; answer: AdminUserRecord | BotRecord };
  };
  '/admin/users/:userId/subscription': {
    GET: { answer: AdminSubscriptionStatus };
    /** Adds days to a running subscription. */
    POST: { body: { days: number }; answer: AdminSubscriptionStatus };
  };
  '/admin/users/:userId/timeout': RestrictionRoute;
  '/admin/users/:userId/chat-ban': RestrictionRoute;
  '/admin/reports': { GET: { answer: ReportRecord[] } };
  /** Deletes every report against that user. */
  '/admin/reports/:reportedId': { DELETE: { answer: object } };
  '/admin/payments': { GET: { answer: PurchaseRecord[] } };
}
