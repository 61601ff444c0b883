import type { AuthRoutes } from './auth.ts';
import type { ChatRoutes } from './chat.ts';
import type { FriendRoutes } from './friends.ts';
import type { GameRoutes } from './games.ts';
import type { PaymentRoutes } from './payments.ts';
import type { PushRoutes } from './push.ts';
import type { ReferralRoutes } from './referrals.ts';
import type { ReportRoutes } from './reports.ts';
import type { RoomRoutes } from './rooms.ts';
import type { ShopRoutes } from './shop.ts';
import type { AdminBotRoutes } from './staff/adminBots.ts';
import type { AdminContentRoutes } from './staff/adminContent.ts';
import type { AdminFileRoutes } from './staff/adminFiles.ts';
import type { AdminLocationRoutes } from './staff/adminLocations.ts';
import type { AdminPresenceRoutes } from './staff/adminPresence.ts';
import type { AdminReportRoutes } from './staff/adminReports.ts';
import type { AdminRestrictionRoutes } from './staff/adminRestrictions.ts';
import type { AdminRoomRoutes } from './staff/adminRooms.ts';
import type { AdminServerRoutes } from './staff/adminServer.ts';
import type { AdminSettingsRoutes } from './staff/adminSettings.ts';
import type { AdminUserRoutes } from './staff/adminUsers.ts';
import type { UploadRoutes } from './uploads.ts';
import type { UserRoutes } from './users.ts';

/**
 * Every REST call under /api, with the types of its `query`, its `body` and its response, `answer`, as JSON. An answer
 * of type `object` has no content for the client.
 */
export interface Routes
  extends AdminBotRoutes,
    AdminContentRoutes,
    AdminFileRoutes,
    AdminLocationRoutes,
    AdminPresenceRoutes,
    AdminReportRoutes,
    AdminRestrictionRoutes,
    AdminRoomRoutes,
    AdminServerRoutes,
    AdminSettingsRoutes,
    AdminUserRoutes,
    AuthRoutes,
    ChatRoutes,
    FriendRoutes,
    GameRoutes,
    PaymentRoutes,
    PushRoutes,
    ReferralRoutes,
    ReportRoutes,
    RoomRoutes,
    ShopRoutes,
    UploadRoutes,
    UserRoutes {}

export type Method = 'GET' | 'POST' | 'PATCH' | 'PUT' | 'DELETE';
export type Path = keyof Routes;
export type MethodOf<P extends Path> = keyof Routes[P] & Method;

/** The `query`, `body` or `answer` of a call; `never` where it has none. */
export type Part<P extends Path, M extends MethodOf<P>, Name extends 'query' | 'body' | 'answer'> =
  Routes[P][M] extends Record<Name, infer Value> ? Value : never;

/** Names of the `:name` parts of a path such as "/chat/:friendId/messages". */
export type ParamName<P extends string> = P extends `${string}:${infer Name}/${infer Rest}`
  ? Name | ParamName<`/${Rest}`>
  : P extends `${string}:${infer Name}`
    ? Name
    : never;

/** Path parameters that contain a user's UUID. */
export type UserIdParam = 'userId' | 'userA' | 'userB' | 'friendId' | 'reportedId' | 'botId';
