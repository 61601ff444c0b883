/*
 * Draws the form for the AI chat settings on top of the state that useAiSettings holds. The tab
 * shows loading, errors, notices and the credit, and wraps the save so that its result comes into
 * view. The card below edits a draft: its fields take their values from there and report input
 * through change, while the saved settings stay beside it for comparison. Both parts get the same
 * settings object, so the outcome of a save in the card appears at the top of the tab.
 */
import { useRef } from 'react';
import { useNavigate } from 'react-router';
import { aiReplyDefaults, maxBotRepliesLimit } from '#rules/administrativeDefaults.ts';
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { ToggleSwitch } from '#ui/buttons/ToggleSwitch.tsx';
import { TextField } from '#ui/fields/TextField.tsx';
import { ErrorNotice, ListNotice } from '../lists/ListNotice.tsx';
import { NumberField } from '../lists/NumberField.tsx';
import { QuietButton } from '../lists/QuietButton.tsx';
import { AiConnectionCheck } from './AiConnectionCheck.tsx';
import { AiCreditCard } from './AiCreditCard.tsx';
import type { AiChatSettingsDraft, NumberSetting } from './aiSettingsDraft.ts';
import { type AiSettingsState, useAiSettings } from './useAiSettings.ts';

/** The gateway that writes the bots' chat replies, and how they answer. */
export function AiChatSettingsTab() {
  const settings = useAiSettings();
  const navigate = useNavigate();
  // This div scrolls, not the window, so the save needs a handle on it.
  const scroller = useRef<HTMLDivElement>(null);
  // Scrolls only when the save has ended. The ref is null again if the tab was left meanwhile,
  // which the optional call covers.
  const save = async () => {
    await settings.save();
    // The result stands at the top, far above the button.
    scroller.current?.scrollTo({ top: 0, behavior: 'smooth' });
  };
  // Has to stay below the hooks, since React needs the same hooks in the same order at each
  // render.
  if (settings.isLoading) return <ListNotice text="در حال دریافت تنظیمات AI..." />;
  return (
    <div ref={scroller} className="flex min-h-0 flex-1 flex-col gap-2 overflow-y-auto overscroll-contain">
      <header className="flex items-center justify-between gap-3 rounded-xl bg-white p-3">
        <div>
          <h2 className="text-lg font-extrabold">تنظیمات AI چت ربات‌ها</h2>
          <p className="text-xs leading-5 font-bold text-ink/70">
            ارائه‌دهنده، مدل، پرامپت و تأخیر پاسخ‌های ربات‌ها را تنظیم کن.
          </p>
        </div>
        <QuietButton lang="en" onClick={() => navigate('/panel/bot-flow')}>
          ai board
        </QuietButton>
      </header>
      {settings.error && <ErrorNotice text={settings.error} />}
      {settings.notice && (
        <p
          role="status"
          className="rounded-xl border border-[#a5d9a0] bg-[#edf9eb] px-4 py-3 text-center text-sm font-bold text-[#1c6417]"
        >
          {settings.notice}
        </p>
      )}
      <AiCreditCard state={settings.credit} />
      <SettingsCard settings={settings} onSave={save} />
    </div>
  );
}

interface SettingsCardProps {
  settings: AiSettingsState;
  /**
   * Gets the tab's wrapper and not settings.save itself; otherwise the result could stay out of
   * sight above the button.
   */
  onSave: () => void;
}

/**
 * Two binders give the fields their value, disabled state and change handler, so a new setting
 * needs only its name and its label. The switch reads the draft while the line beside it reads the
 * saved settings, so the two differ as long as a change is not saved. The save button is also off
 * during a connection test, so that no save starts in the middle of one.
 */
function SettingsCard({ settings, onSave }: SettingsCardProps) {
  const { change, draft, isSaving, isTesting, saved } = settings;
  // For the settings edited as plain text; the switch and the numbers are excluded by type, so a
  // wrong name does not compile.
  const bind = (field: Exclude<keyof AiChatSettingsDraft, 'enabled' | NumberSetting>) => ({
    size: 'sm' as const,
    value: draft[field],
    // The answer replaces what was typed.
    disabled: isSaving,
    // The computed key makes a change of one field: typing 'x' into the field bound to 'model'
    // calls change({ model: 'x' }).
    onChange: (event: { target: { value: string } }) => change({ [field]: event.target.value }),
  });
  // Numbers stay text in the draft, so that an empty or half-typed entry is kept as typed. The
  // handler takes the text itself and not an event, unlike the one above.
  const bindNumber = (field: NumberSetting) => ({
    value: draft[field],
    disabled: isSaving,
    onChange: (text: string) => change({ [field]: text }),
  });
  // Common to both delay fields. The step 'any' admits fractions such as 0.5, and as const keeps
  // it a literal type instead of string.
  const seconds = { min: 0, max: 60, step: 'any' } as const;
  return (
    <section className="flex flex-col gap-3 rounded-xl bg-white p-3">
      <div className="flex items-center justify-between gap-3">
        <p>
          <span className="block font-extrabold">فعال بودن چت AI</span>
          <span className="text-xs font-bold text-ink/70">
            وضعیت فعلی: {saved.enabled ? 'روشن' : 'خاموش'}
          </span>
        </p>
        <ToggleSwitch
          aria-label="فعال بودن چت AI"
          checked={draft.enabled}
          disabled={isSaving}
          onChange={(enabled) => change({ enabled })}
        />
      </div>
      <TextField {...bind('baseUrl')} label="Base URL" dir="ltr" placeholder={aiReplyDefaults.baseUrl} />
      <TextField
        {...bind('apiKey')}
        type="password"
        label="کلید API سرویس AvalAI"
        dir="ltr"
        autoComplete="off"
        placeholder="sk-..."
        hint={settings.needsNewKey ? 'برای آدرس تازه، کلید API را دوباره وارد کن.' : undefined}
        // The field holds a mask of the stored key, which a new one has to replace as a whole.
        onFocus={(event) => event.target.select()}
      />
      <TextField {...bind('model')} label="مدل AvalAI" dir="ltr" placeholder={aiReplyDefaults.model} />
      <AiConnectionCheck settings={settings} />
      <TextField
        {...bind('systemPrompt')}
        multiline
        rows={5}
        label="پرامپت کلی ربات جواب‌دهنده"
        placeholder="قوانین مشترک همه ربات‌های جواب‌دهنده..."
      />
      <div className="grid grid-cols-2 items-end gap-2">
        <NumberField {...bindNumber('replyDelayMinSeconds')} {...seconds} label="حداقل تأخیر اولیه (ثانیه)" />
        <NumberField
          {...bindNumber('replyDelayMaxSeconds')}
          {...seconds}
          label="حداکثر تأخیر اولیه (ثانیه)"
        />
      </div>
      <NumberField
        {...bindNumber('maxBotRepliesPerRoom')}
        min={0}
        max={maxBotRepliesLimit}
        label="سقف پاسخ هر ربات در هر اتاق"
        hint="بعد از رسیدن به این تعداد، ربات در همان اتاق سکوت می‌کند. عدد ۰ چت خودکار ربات‌ها را خاموش می‌کند."
      />
      <Button3D
        text={isSaving ? 'در حال ذخیره...' : 'ذخیره'}
        color="green"
        height="44px"
        disabled={isSaving || isTesting}
        onClick={onSave}
      />
    </section>
  );
}
