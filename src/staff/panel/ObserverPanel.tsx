/*
 * Shows one of seven tabs inside PanelFrame and switches between them by a key held in state. The
 * hooks for rooms, users, reports and payments run on each render, whichever tab is shown, and
 * learn from a boolean whether theirs is the current one. Their results then go down as props to
 * the matching list. The bots, support and FTP tabs get no state from here.
 */
import { useState } from 'react';
import { BotsAdminTab } from '../bots/BotsAdminTab.tsx';
import { MediaBrowser } from '../media/MediaBrowser.tsx';
import { PurchasesList } from '../payments/PurchasesList.tsx';
import { ReportsList } from '../reports/ReportsList.tsx';
import { RoomsTab } from '../rooms/RoomsTab.tsx';
import { useRoomsTab } from '../rooms/useRoomsTab.ts';
import { SupportInbox } from '../support/SupportInbox.tsx';
import { ObserverUsersTab } from '../users/observer/ObserverUsersTab.tsx';
import { useObserverUsersTab } from '../users/observer/useObserverUsersTab.ts';
import { PanelFrame } from './PanelFrame.tsx';
import { usePayments } from './usePayments.ts';
import { useReports } from './useReports.ts';

const tabs = [
  { key: 'rooms', label: 'Rooms' },
  { key: 'users', label: 'Users' },
  { key: 'bots', label: 'Bots' },
  { key: 'support', label: 'Support' },
  { key: 'reports', label: 'Reports' },
  { key: 'payments', label: 'Finance' },
  { key: 'ftp', label: 'FTP Host' },
] as const;

/**
 * The union of the keys above, so a tab added to the list is at once a legal value for setTab.
 */
type ObserverPanelTab = (typeof tabs)[number]['key'];

/** The observers' panel. It holds the state of all tabs, so that changing the tab loses nothing. */
export function ObserverPanel() {
  const [tab, setTab] = useState<ObserverPanelTab>('users');
  // These hooks stay outside the switch, because React needs the same hooks in the same order on
  // each render.
  const rooms = useRoomsTab(tab === 'rooms');
  const users = useObserverUsersTab(tab === 'users');
  const reports = useReports(tab === 'reports');
  const payments = usePayments(tab === 'payments', 'Failed to load payments');

  // Only the chosen branch is rendered, so the component of the former tab is unmounted when the
  // key changes.
  const content = () => {
    switch (tab) {
      case 'rooms':
        return <RoomsTab tab={rooms} />;
      case 'users':
        return <ObserverUsersTab tab={users} />;
      case 'bots':
        return <BotsAdminTab />;
      case 'support':
        return <SupportInbox backTo="/observer-panel" />;
      case 'reports':
        return <ReportsList {...reports} />;
      case 'payments':
        return <PurchasesList {...payments} />;
      case 'ftp':
        return <MediaBrowser />;
    }
  };

  return (
    <PanelFrame tabs={tabs} current={tab} onChange={setTab}>
      {content()}
    </PanelFrame>
  );
}
