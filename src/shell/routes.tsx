import { Navigate, type RouteObject } from 'react-router';
import { BotFlowEditorPage } from '#bot-flow/BotFlowEditorPage.tsx';
import { GamePage } from '#rooms/GamePage.tsx';
import { GameRoomsPage } from '#rooms/GameRoomsPage.tsx';
import { GamesListPage } from '#rooms/GamesListPage.tsx';
import { RoomLobbyPage } from '#rooms/RoomLobbyPage.tsx';
import { HomePage } from '#shop/HomePage.tsx';
import { PaymentResultPage } from '#shop/PaymentResultPage.tsx';
import { ShopPage } from '#shop/ShopPage.tsx';
import { ChatListPage } from '#social/ChatListPage.tsx';
import { DirectChatPage } from '#social/DirectChatPage.tsx';
import { ProfilePage } from '#social/ProfilePage.tsx';
import { AdminPanelPage } from '#staff/AdminPanelPage.tsx';
import { ObserverPanelPage } from '#staff/ObserverPanelPage.tsx';
import { AppShell } from './AppShell.tsx';
import { NotificationsPage } from './NotificationsPage.tsx';
import { ResumeRedirect } from './ResumeRedirect.tsx';
import { RouteErrorFallback } from './RouteErrorFallback.tsx';
import { RequireAuth } from './session/RequireAuth.tsx';

/** The three pages of the pager have routes for matching only: the shell renders them itself. */
export const routes: RouteObject[] = [
  {
    path: '/',
    element: <AppShell />,
    errorElement: <RouteErrorFallback />,
    children: [
      { index: true, element: <ResumeRedirect /> },
      { path: 'games', element: <HomePage /> },
      {
        element: <RequireAuth />,
        children: [
          { path: 'games/list', element: <GamesListPage /> },
          { path: 'games/:gameId/rooms', element: <GameRoomsPage /> },
          { path: 'rooms/:roomId', element: <RoomLobbyPage /> },
          { path: 'rooms/:roomId/game', element: <GamePage />, errorElement: <RouteErrorFallback /> },
          { path: 'chat', element: <ChatListPage /> },
          { path: 'chat/:friendId', element: <DirectChatPage /> },
          { path: 'shop', element: <ShopPage /> },
          { path: 'payment/result', element: <PaymentResultPage /> },
          { path: 'profile', element: <ProfilePage /> },
          { path: 'panel', element: <AdminPanelPage /> },
          { path: 'panel/bot-flow', element: <BotFlowEditorPage /> },
          { path: 'observer-panel', element: <ObserverPanelPage /> },
          { path: 'notifications', element: <NotificationsPage /> },
        ],
      },
      { path: '*', element: <Navigate to="/" replace /> },
    ],
  },
];
