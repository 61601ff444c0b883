/*
 * Combines the settings form, the connection test and the credit display into one state object for
 * the AI tab. Loading settings also starts a credit request, and saving hands over a callback that
 * starts another. The draft is validated and converted by readAiSettings, whose patch or refusal
 * text goes straight to the shared settings hook.
 */
import { useState } from 'react';
import { messageOf } from '#core/messages/messageOf.ts';
import {
  getAdminAiSettings,
  patchAdminAiSettings,
  postAdminAiSettingsTest,
} from '#core/rest/staff/adminBots.ts';
import { readSessionToken } from '#core/session/store.ts';
import { aiReplyDefaults } from '#rules/administrativeDefaults.ts';
import type { AiApiTestResult } from '#rules/records/staffContent.ts';
import { useServerSetting } from '../server-tab/settings/useServerSetting.ts';
import { aiSettingsToForm, isConnectionChanged, needsNewKey, readAiSettings } from './aiSettingsDraft.ts';
import { useAiCredit } from './useAiCredit.ts';

/** State of the AI tab. The form starts from the defaults, and keeps them when the settings cannot be loaded. */
export function useAiSettings() {
  const [isTesting, setTesting] = useState(false);
  const [notice, setNotice] = useState<string | null>(null);
  const [testResult, setTestResult] = useState<AiApiTestResult | string | null>(null);
  const credit = useAiCredit();
  const { fields: draft, ...setting } = useServerSetting({
    name: 'ai',
    load: async (token, signal) => {
      const settings = await getAdminAiSettings(token);
      // Credit is not awaited, so a slow gateway doesn't delay the form. An aborted load skips it,
      // and the token that fetched the settings is reused.
      if (!signal.aborted) void credit.load(token);
      return settings;
    },
    save: patchAdminAiSettings,
    initial: aiSettingsToForm(aiReplyDefaults),
    fieldsOf: aiSettingsToForm,
    loadFailure: 'دریافت تنظیمات AI ناموفق بود',
    saveFailure: 'ذخیره تنظیمات AI ناموفق بود',
  });
  // Until settings have loaded, comparisons run against the defaults. The raw setting.saved must
  // still be used to tell whether the stored settings are known.
  const saved = setting.saved ?? aiReplyDefaults;

  const save = () => {
    setNotice(null);
    return setting.save(readAiSettings(draft, setting.saved !== undefined), () => {
      setNotice('تنظیمات AvalAI ذخیره شد');
      // The earlier result described the connection before this save, so it is dropped.
      setTestResult(null);
      void credit.load();
    });
  };

  const test = async () => {
    setTesting(true);
    setTestResult(null);
    try {
      // Only the session token is passed, so unsaved edits in the draft play no part in the test;
      // hasNewConnection tells the form when such edits exist.
      setTestResult(await postAdminAiSettingsTest(readSessionToken()));
    } catch (failure) {
      setTestResult(messageOf(failure, 'تست API ناموفق بود.'));
    }
    setTesting(false);
  };

  // The spread comes first so that saved, with its fallback, and the wrapped save replace the
  // properties of the same name from the shared hook.
  return {
    ...setting,
    saved,
    draft,
    isTesting,
    notice,
    /** A text when the test failed. */
    testResult,
    hasNewConnection: isConnectionChanged(draft, saved),
    needsNewKey: needsNewKey(draft, saved),
    credit,
    save,
    test,
  };
}

export type AiSettingsState = ReturnType<typeof useAiSettings>;
