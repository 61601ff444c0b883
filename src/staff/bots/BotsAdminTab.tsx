/*
 * Lays out the bots tab: a switch between the bot list and the fake rooms panel, the list's tools,
 * and the dialogs for filtering, settings and editing. Data and actions come from one BotsTabState
 * object that is handed down to the list and dialogs, so they share its rows, filter and error.
 * Only the choice between the filter and settings dialogs is held locally; the edit dialog follows
 * the tab state instead.
 */
import { useState } from 'react';
import { useNavigate } from 'react-router';
import { mediaUrl } from '#media/mediaUrl.ts';
import {
  botAutoJoinLowDelaySeconds,
  botAutoJoinLowPoints,
  botAutoJoinMidDelaySeconds,
  botAutoJoinMidPoints,
} from '#rules/administrativeDefaults.ts';
import type { BotRecord } from '#rules/records/staffPeople.ts';
import { FloatingActionButton } from '#ui/buttons/FloatingActionButton.tsx';
import { AssetImage } from '#ui/pictures/AssetImage.tsx';
import { FakeRoomSchedulesPanel } from '../fake-rooms/FakeRoomSchedulesPanel.tsx';
import { FilterButton } from '../lists/FilterButton.tsx';
import { ErrorNotice, ListNotice } from '../lists/ListNotice.tsx';
import { QuietButton } from '../lists/QuietButton.tsx';
import { RowList } from '../lists/RowList.tsx';
import { Subtabs } from '../lists/Subtabs.tsx';
import { BotFilterDialog } from './BotFilterDialog.tsx';
import { BotRow, botRowHeight } from './BotRow.tsx';
import { countBotListFilter } from './botListFilter.ts';
import { BotEditDialog } from './edit/BotEditDialog.tsx';
import { BotSettingsDialog } from './settings/BotSettingsDialog.tsx';
import { type BotsTabState, useBotsTab } from './useBotsTab.ts';

const settingsIconUrl = mediaUrl('src/assets/rooms/settings.png');

/** The bots tab with its own state. */
export function BotsAdminTab() {
  return <BotsTab tab={useBotsTab(true)} />;
}

/**
 * State is passed in, so whoever calls useBotsTab owns it and can keep it while this component is
 * unmounted.
 */
interface BotsTabProps {
  tab: BotsTabState;
}

const subtabs = [
  { key: 'list', label: 'لیست ربات‌ها' },
  { key: 'fake-rooms', label: 'اتاق‌های فیک' },
] as const;

export function BotsTab({ tab }: BotsTabProps) {
  const navigate = useNavigate();
  // One value for both dialogs means that they cannot be open together.
  const [openDialog, setOpenDialog] = useState<'filter' | 'settings' | null>(null);
  // The error is shared with the list, so a message raised while a dialog was open would otherwise
  // remain above the list after closing.
  const closeDialog = () => {
    setOpenDialog(null);
    tab.setError(null);
  };

  // Dialogs sit outside the subtab condition and stay mounted on either subtab; their open props
  // decide what is shown. The tool buttons, by contrast, exist only beside the list.
  return (
    <>
      <div className="flex flex-wrap items-center gap-1.5">
        <Subtabs tabs={subtabs} current={tab.subtab} onChange={tab.setSubtab} />
        {tab.subtab === 'list' && (
          <span className="ms-auto flex gap-1.5">
            <FilterButton
              label="فیلتر ربات‌ها"
              count={countBotListFilter(tab.filter)}
              onClick={() => setOpenDialog('filter')}
            />
            <QuietButton aria-label="ai board" lang="en" onClick={() => navigate('/panel/bot-flow')}>
              ai board
            </QuietButton>
            <QuietButton
              aria-label="تنظیمات ربات‌ها"
              className="flex items-center gap-1.5"
              onClick={() => setOpenDialog('settings')}
            >
              <AssetImage src={settingsIconUrl} className="size-5" />
              تنظیمات
            </QuietButton>
          </span>
        )}
      </div>
      {tab.subtab === 'list' ? <BotList tab={tab} /> : <FakeRoomSchedulesPanel />}
      <BotFilterDialog
        open={openDialog === 'filter'}
        filter={tab.filter}
        onApply={tab.setFilter}
        onClose={closeDialog}
      />
      <BotSettingsDialog open={openDialog === 'settings'} tab={tab} onClose={closeDialog} />
      <BotEditDialog tab={tab} />
    </>
  );
}

/**
 * Sums up automatic joining in one line. When enabled, four parts are joined by dots: the state,
 * the empty-room delay from the settings, and two point thresholds with delays taken from fixed
 * rule constants. With joinAfterEmptySeconds at 30, the second part says that the room has been
 * empty for 30 seconds.
 */
function describeSettings({ autoJoinEnabled, joinAfterEmptySeconds }: BotsTabState['settings']): string {
  if (!autoJoinEnabled) return 'جوین خودکار در لابی‌ها غیرفعال است';
  return [
    'جوین خودکار فعال است',
    `بعد از ${joinAfterEmptySeconds} ثانیه خالی بودن اتاق`,
    `زیر ${botAutoJoinLowPoints} امتیاز: ${botAutoJoinLowDelaySeconds}ث`,
    `زیر ${botAutoJoinMidPoints} امتیاز: ${botAutoJoinMidDelaySeconds}ث`,
  ].join(' · ');
}

function BotList({ tab }: { tab: BotsTabState }) {
  // Built anew for each row on render, so the delete label turns into a progress text for the one
  // bot whose id equals deletingId.
  const menuOf = (bot: BotRecord) => [
    { label: 'ویرایش', onClick: () => tab.edit.open(bot) },
    {
      label: tab.deletingId === bot.id ? 'در حال حذف...' : 'حذف',
      onClick: () => tab.deleteBot(bot.id),
      variant: 'danger' as const,
    },
  ];
  // The order of checks decides the message. Loading comes first, because empty rows mean nothing
  // until it ends; then failure, then a truly empty list, and last a filter that hides everything.
  // An error with rows present still shows those rows beneath the notice.
  const content = () => {
    if (tab.isLoading) return <ListNotice text="در حال بارگذاری ربات‌ها..." />;
    // After a failure nobody knows whether there are any.
    if (tab.rows.length === 0 && tab.error) return null;
    if (tab.rows.length === 0) return <ListNotice text="هنوز رباتی ساخته نشده است." />;
    // At this point rows exist, so an empty shown list can only come from filtering.
    if (tab.shown.length === 0) return <ListNotice text="رباتی با این فیلتر پیدا نشد." />;
    // Keying by the filter's contents remounts the list when a filter or sort order changes,
    // discarding state kept for the former rows. A new filter object with equal values in the same
    // order gives the same key and keeps the list mounted.
    return (
      <RowList
        key={JSON.stringify(tab.filter)}
        rows={tab.shown}
        rowHeight={botRowHeight}
        endSpace={80}
        keyOf={({ id }) => id}
      >
        {(bot) => (
          <BotRow
            bot={bot}
            menu={menuOf(bot)}
            isSwitching={tab.switchingId === bot.id}
            onSwitch={() => tab.switchToBotAccount(bot.id)}
          />
        )}
      </RowList>
    );
  };
  // The shown and total counts appear only after loading and with at least one row: 3 of 10 bots
  // passing the filter gives 3 and 10.
  return (
    <>
      <p className="px-1 text-xs leading-5 font-bold text-ink/70">
        {describeSettings(tab.settings)}
        {!tab.isLoading && tab.rows.length > 0 && ` · نمایش ${tab.shown.length} از ${tab.rows.length}`}
      </p>
      {tab.error && <ErrorNotice text={tab.error} />}
      {content()}
      <FloatingActionButton
        aria-label="افزودن ربات"
        iconAlt="افزودن ربات"
        isLoading={tab.isCreating}
        // The list would replace the new row.
        disabled={tab.isLoading}
        onClick={tab.createBot}
      />
    </>
  );
}
