import { useState } from 'react';
import { showToast } from '#core/messages/toastStore.ts';
import { getAdminBotSettings, patchAdminBotSettings } from '#core/rest/staff/adminBots.ts';
import { readSessionToken } from '#core/session/store.ts';
import {
  botAutoJoinLowDelaySeconds,
  botAutoJoinLowPoints,
  botAutoJoinMidDelaySeconds,
  botAutoJoinMidPoints,
} from '#rules/administrativeDefaults.ts';
import { ToggleSwitch } from '#ui/buttons/ToggleSwitch.tsx';
import { AppDialog } from '#ui/dialogs/AppDialog.tsx';
import { DialogNote } from '#ui/dialogs/DialogNote.tsx';
import { NumberField } from '../../lists/NumberField.tsx';
import { SaveButtons } from '../../lists/SaveButtons.tsx';
import { useStaffData } from '../../lists/useStaffData.ts';
import type { BotsTabState } from '../useBotsTab.ts';
import { type BotSettingsDraft, botSettingsDraftOf, readBotSettings } from './botSettingsDraft.ts';

interface BotSettingsFormProps {
  tab: BotsTabState;
  isSaving: boolean;
  onSavingChange: (isSaving: boolean) => void;
  onClose: () => void;
}

interface BotSettingsDialogProps extends Pick<BotSettingsFormProps, 'tab' | 'onClose'> {
  open: boolean;
}

/** How bots join rooms, and what fake rooms pay. */
export function BotSettingsDialog({ open, ...form }: BotSettingsDialogProps) {
  const [isSaving, setSaving] = useState(false);
  return (
    <AppDialog open={open} onClose={form.onClose} title="تنظیمات ربات‌ها" dismissible={!isSaving}>
      <BotSettingsForm {...form} isSaving={isSaving} onSavingChange={setSaving} />
    </AppDialog>
  );
}

/** Mounted at each opening, with the server's current settings. */
function BotSettingsForm({ tab, isSaving, onSavingChange, onClose }: BotSettingsFormProps) {
  const failure = 'بارگذاری تنظیمات ربات ناموفق بود';
  const { data: current } = useStaffData({
    queryKey: ['admin-bot-settings'],
    load: async (token, signal) => {
      tab.setError(null);
      try {
        const settings = await getAdminBotSettings(token);
        if (!signal.aborted) tab.setSettings(settings);
        return settings;
      } catch (error) {
        if (!signal.aborted) tab.fail(error, failure);
        // The last known settings can still be changed.
        return tab.settings;
      }
    },
    fallbackError: failure,
  });
  const [typed, setTyped] = useState<Partial<BotSettingsDraft>>({});
  const change = (part: Partial<BotSettingsDraft>) => setTyped((held) => ({ ...held, ...part }));

  if (!current) return <DialogNote text="در حال بارگذاری..." />;

  const draft = { ...botSettingsDraftOf(current), ...typed };
  const saveBotSettings = async () => {
    const settings = readBotSettings(draft);
    if (typeof settings === 'string') return tab.fail(null, settings);
    onSavingChange(true);
    tab.setError(null);
    try {
      tab.setSettings(await patchAdminBotSettings(readSessionToken(), settings));
      showToast('تنظیمات ربات‌ها ذخیره شد', 'success');
      onClose();
    } catch (error) {
      tab.fail(error, 'ذخیره تنظیمات ربات ناموفق بود');
    }
    onSavingChange(false);
  };

  const numberField = (
    field: Exclude<keyof BotSettingsDraft, 'autoJoinEnabled'>,
    label: string,
    [min, max]: [number, number],
  ) => (
    <NumberField
      min={min}
      max={max}
      label={label}
      value={draft[field]}
      onChange={(text) => change({ [field]: text })}
    />
  );

  return (
    <div className="flex flex-col gap-3">
      <div className="flex items-center justify-between gap-3 rounded-2xl bg-white/70 p-3">
        <p>
          <span className="block font-extrabold">جوین خودکار در لابی‌ها</span>
          <span className="block text-xs leading-5 font-bold text-ink/70">
            ربات‌های آزاد به اتاق‌های منتظر با بازیکن واقعی بپیوندند
          </span>
        </p>
        <ToggleSwitch
          aria-label="جوین خودکار در لابی‌ها"
          checked={draft.autoJoinEnabled}
          onChange={(autoJoinEnabled) => change({ autoJoinEnabled })}
        />
      </div>
      {numberField('joinAfterEmptySeconds', 'ثانیه خالی بودن اتاق قبل از جوین', [1, 600])}
      <p className="text-xs leading-5 font-bold text-ink/70">
        اگر سازنده اتاق کمتر از {botAutoJoinLowPoints} امتیاز داشته باشد بعد از {botAutoJoinLowDelaySeconds}{' '}
        ثانیه، و اگر کمتر از {botAutoJoinMidPoints} امتیاز داشته باشد بعد از {botAutoJoinMidDelaySeconds}{' '}
        ثانیه جوین می‌شود — فارغ از این عدد. اتاق‌های فیک همین عدد را بدون میان‌بر امتیاز استفاده می‌کنند: ربات
        بعدی فقط وقتی می‌آید که در این مدت هیچ‌کس وارد یا خارج نشده باشد.
      </p>
      <div className="grid grid-cols-2 items-end gap-2">
        {numberField('postGameStayMinSeconds', 'حداقل ثانیه ماندن بعد از بازی', [0, 600])}
        {numberField('postGameStayMaxSeconds', 'حداکثر ثانیه ماندن بعد از بازی', [0, 600])}
        {numberField('fakeRoomWinXp', 'امتیاز برنده اتاق فیک', [0, 10_000])}
        {numberField('fakeRoomLossXp', 'امتیاز بازنده اتاق فیک', [0, 10_000])}
      </div>
      <SaveButtons isSaving={isSaving} onSave={saveBotSettings} onCancel={onClose} />
    </div>
  );
}
