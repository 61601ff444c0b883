import { adminAi } from './adminAi.ts';
import { adminBotFlow } from './adminBotFlow.ts';
import { adminBots } from './adminBots.ts';
import { adminChats } from './adminChats.ts';
import { adminContent } from './adminContent.ts';
import { adminFakeRooms } from './adminFakeRooms.ts';
import { adminFiles } from './adminFiles.ts';
import { adminFinance } from './adminFinance.ts';
import { adminPlaces } from './adminPlaces.ts';
import { adminRooms } from './adminRooms.ts';
import { adminServer } from './adminServer.ts';
import { adminUsers } from './adminUsers.ts';
import type { RouteFamily } from './api.ts';
import { chat } from './chat.ts';
import { friends } from './friends.ts';
import { games } from './games.ts';
import { payments } from './payments.ts';
import { places } from './places.ts';
import { players } from './players.ts';
import { push } from './push.ts';
import { referrals } from './referrals.ts';
import { reports } from './reports.ts';
import { rooms } from './rooms.ts';
import { settings } from './settings.ts';
import { shop } from './shop.ts';
import { signIn } from './signIn.ts';
import { staffRestrictions } from './staffRestrictions.ts';
import { uploads } from './uploads.ts';

/** Every family of REST calls under /api. A path without parameters wins over one with them. */
export const routeFamilies: RouteFamily[] = [
  signIn,
  players,
  places,
  settings,
  uploads,
  push,
  games,
  rooms,
  friends,
  chat,
  reports,
  shop,
  payments,
  referrals,
  staffRestrictions,
  adminUsers,
  adminRooms,
  adminServer,
  adminContent,
  adminPlaces,
  adminAi,
  adminBots,
  adminBotFlow,
  adminFakeRooms,
  adminChats,
  adminFiles,
  adminFinance,
];
