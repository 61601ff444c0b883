/*
 * Puts the administrators' tabs together in one frame. The hooks for rooms, users, bots,
 * locations, reports and payments are called here, so their state survives a change of tab, and
 * each is told whether its own tab is current. The other tabs are mounted on selection and lose
 * their local state on leaving; the media browser, for one, starts again at the FTP root. The
 * chosen tab and chat subtab are written out on each change and read back at the next mount.
 */
import { useEffect, useState } from 'react';
import { AiChatSettingsTab } from '../ai/AiChatSettingsTab.tsx';
import { BotsTab } from '../bots/BotsAdminTab.tsx';
import { useBotsTab } from '../bots/useBotsTab.ts';
import { CastleLevelsTab } from '../castle/CastleLevelsTab.tsx';
import { RoomChatModeration } from '../chats/RoomChatModeration.tsx';
import { UserChatModeration } from '../chats/UserChatModeration.tsx';
import { GamesAdminTab } from '../games/GamesAdminTab.tsx';
import { ShopItemsTab } from '../items/ShopItemsTab.tsx';
import { Subtabs } from '../lists/Subtabs.tsx';
import { LocationsTab } from '../locations/LocationsTab.tsx';
import { useLocationsTab } from '../locations/useLocationsTab.ts';
import { MediaBrowser } from '../media/MediaBrowser.tsx';
import { PurchasesList } from '../payments/PurchasesList.tsx';
import { PeakOnlineTab } from '../peaks/PeakOnlineTab.tsx';
import { ReportsList } from '../reports/ReportsList.tsx';
import { RoomsTab } from '../rooms/RoomsTab.tsx';
import { useRoomsTab } from '../rooms/useRoomsTab.ts';
import { ServerTab } from '../server-tab/ServerTab.tsx';
import { SmsCreditTab } from '../sms/SmsCreditTab.tsx';
import { SupportInbox } from '../support/SupportInbox.tsx';
import { UserEditDialog } from '../users/edit/UserEditDialog.tsx';
import { UsersTab } from '../users/UsersTab.tsx';
import { useUsersTab } from '../users/useUsersTab.ts';
import {
  adminChatSubtabKey,
  adminPanelTabKey,
  adminPanelTabs,
  readAdminChatSubtab,
  readAdminPanelTab,
  writeText,
} from './adminPanelTabs.ts';
import { PanelFrame } from './PanelFrame.tsx';
import { usePayments } from './usePayments.ts';
import { useReports } from './useReports.ts';
import { useSupportUnread } from './useSupportUnread.ts';

/** The administrators' panel. It holds the state of all tabs, so that changing the tab loses nothing. */
export function AdminPanel() {
  // The reader is passed, not called, so React runs it once for the first state and not at each
  // render.
  const [tab, setTab] = useState(readAdminPanelTab);
  useEffect(() => writeText(adminPanelTabKey, tab), [tab]);
  // These hooks run whichever tab is shown, because React needs the same hooks in the same order.
  // A hook called inside a case of the switch below would break that.
  const rooms = useRoomsTab(tab === 'rooms');
  const users = useUsersTab(tab === 'users');
  const bots = useBotsTab(tab === 'bots');
  const locations = useLocationsTab(tab === 'locations');
  const reports = useReports(tab === 'reports');
  const payments = usePayments(tab === 'payments', 'بارگذاری خریدها ناموفق بود');
  // Has to follow useUsersTab, whose loading flag it takes. Its result only decides whether the
  // support tab gets a dot.
  const hasUnread = useSupportUnread({
    isInboxOpen: tab === 'support',
    isListLoading: users.isLoading,
  });

  // Only the current tab's component is in the tree. Those with a hook above receive its result as
  // props and can be unmounted without losing it.
  const content = () => {
    switch (tab) {
      case 'rooms':
        return <RoomsTab tab={rooms} />;
      case 'chat':
        return <ChatTab />;
      case 'users':
        return <UsersTab tab={users} />;
      case 'bots':
        return <BotsTab tab={bots} />;
      case 'games':
        return <GamesAdminTab />;
      case 'shop':
        return <ShopItemsTab />;
      case 'castle':
        return <CastleLevelsTab />;
      case 'locations':
        return <LocationsTab tab={locations} />;
      case 'support':
        return <SupportInbox backTo="/panel" />;
      case 'reports':
        return <ReportsList {...reports} />;
      case 'ai':
        return <AiChatSettingsTab />;
      case 'presence-peaks':
        return <PeakOnlineTab />;
      case 'monitoring':
        return <ServerTab />;
      case 'payments':
        return <PurchasesList {...payments} />;
      case 'sms':
        return <SmsCreditTab />;
      case 'ftp':
        return <MediaBrowser />;
    }
  };

  // The edit dialog stands beside the tab content, not inside UsersTab, so it isn't unmounted with
  // that tab. It works on the state of the users hook, and changeRow comes from there too.
  return (
    <PanelFrame
      tabs={adminPanelTabs}
      dots={hasUnread ? { support: 'پیام خوانده‌نشده در پشتیبانی' } : undefined}
      current={tab}
      onChange={setTab}
    >
      {content()}
      <UserEditDialog edit={users.edit} provinces={users.provinces} changeRow={users.changeRow} />
    </PanelFrame>
  );
}

/**
 * Kept outside the component so that the array stays the same across renders; the keys are also
 * the values the subtab state can take from a tap.
 */
const chatSubtabs = [
  { key: 'room', label: 'Room Chat' },
  { key: 'user', label: 'Chat User' },
] as const;

function ChatTab() {
  // Kept here, not in the panel, so it is lost when the chat tab is left. Writing it out below and
  // reading it on mount is what brings the last subtab back.
  const [subtab, setSubtab] = useState(readAdminChatSubtab);
  useEffect(() => writeText(adminChatSubtabKey, subtab), [subtab]);
  return (
    <>
      <Subtabs tabs={chatSubtabs} current={subtab} onChange={setSubtab} />
      {subtab === 'room' ? <RoomChatModeration /> : <UserChatModeration />}
    </>
  );
}
