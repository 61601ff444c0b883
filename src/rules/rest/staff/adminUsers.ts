/*
 * Types the staff calls on user accounts: listing, editing and deleting them, and handling their
 * items, friends, bans, Super VIP access, subscriptions and payments. Apart from the lists of
 * users and payments, the paths carry the target in :userId, which UserIdParam in routes.ts counts
 * among the UUID parameters.
 */
import type {
  AdminSubscriptionStatus,
  AdminUserFriends,
  AdminUserItem,
  AdminUserPatch,
  AdminUserRecord,
  BotRecord,
  PurchaseRecord,
} from '../../records/staffPeople.ts';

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
  '/admin/users/:userId/bot-ban': { PATCH: { body: { botBanned: boolean }; answer: { botBanned: boolean } } };
  /** Returns the changed record of the user or bot. */
  '/admin/users/:userId/super-vip': {
    /**
     * A caller has to tell the two record types apart before it reads fields that only one of them
     * has.
     */
    PATCH: { body: { superVip: boolean }; answer: AdminUserRecord | BotRecord };
  };
  '/admin/users/:userId/subscription': {
    GET: { answer: AdminSubscriptionStatus };
    /** Adds days to a running subscription. */
    POST: { body: { days: number }; answer: AdminSubscriptionStatus };
  };
  '/admin/payments': { GET: { answer: PurchaseRecord[] } };
}
