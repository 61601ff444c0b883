import type { RouteFamily } from './api.ts';
import { auth } from './auth.ts';
import { chat } from './chat.ts';
import { friends } from './friends.ts';
import { games } from './games.ts';
import { payments } from './payments.ts';
import { push } from './push.ts';
import { referrals } from './referrals.ts';
import { reports } from './reports.ts';
import { rooms } from './rooms.ts';
import { shop } from './shop.ts';
import { adminBots } from './staff/adminBots.ts';
import { adminContent } from './staff/adminContent.ts';
import { adminFiles } from './staff/adminFiles.ts';
import { adminLocations } from './staff/adminLocations.ts';
import { adminPresence } from './staff/adminPresence.ts';
import { adminReports } from './staff/adminReports.ts';
import { adminRestrictions } from './staff/adminRestrictions.ts';
import { adminRooms } from './staff/adminRooms.ts';
import { adminServer } from './staff/adminServer.ts';
import { adminSettings } from './staff/adminSettings.ts';
import { adminUsers } from './staff/adminUsers.ts';
import { uploads } from './uploads.ts';
import { users } from './users.ts';

/** Every family of REST calls under /api. A path without parameters wins over one with them. */
export const routeFamilies: RouteFamily[] = [
  auth,
  users,
  games,
  rooms,
  friends,
  chat,
  reports,
  shop,
  payments,
  referrals,
  push,
  uploads,
  adminBots,
  adminContent,
  adminFiles,
  adminLocations,
  adminPresence,
  adminReports,
  adminRestrictions,
  adminRooms,
  adminServer,
  adminSettings,
  adminUsers,
];
