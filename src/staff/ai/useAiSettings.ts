import { useState } from 'react';
import { messageOf } from '#core/messages/messageOf.ts';
import {
  getAdminAiSettings,
  patchAdminAiSettings,
  postAdminAiSettingsTest,
} from '#core/rest/staff/adminBots.ts';
import { aiReplyDefaults } from '#rules/administrativeDefaults.ts';
import type { AiApiTestResult, AiChatSettings } from '#rules/records/staffContent.ts';
import { useLoad } from '../lists/useLoad.ts';
import {
  type AiChatSettingsDraft,
  aiSettingsToForm,
  isConnectionChanged,
  needsNewKey,
  readAiSettings,
} from './aiSettingsDraft.ts';
import { useAiCredit } from './useAiCredit.ts';

/** State of the AI tab. The form starts from the defaults, and keeps them when the settings cannot be loaded. */
export function useAiSettings(token: string) {
  const [saved, setSaved] = useState(aiReplyDefaults);
  const [draft, setDraft] = useState(() => aiSettingsToForm(aiReplyDefaults));
  const [isStoredKnown, setStoredKnown] = useState(false);
  const [isLoading, setLoading] = useState(true);
  const [isSaving, setSaving] = useState(false);
  const [isTesting, setTesting] = useState(false);
  const [error, setError] = useState<string | null>(null);
  const [notice, setNotice] = useState<string | null>(null);
  const [testResult, setTestResult] = useState<AiApiTestResult | string | null>(null);
  const credit = useAiCredit(token);

  const take = (settings: AiChatSettings) => {
    setSaved(settings);
    setDraft(aiSettingsToForm(settings));
    setStoredKnown(true);
    void credit.load();
  };

  useLoad(token, async (isOpen) => {
    setLoading(true);
    setError(null);
    setNotice(null);
    setTestResult(null);
    try {
      const settings = await getAdminAiSettings(token);
      if (isOpen()) take(settings);
    } catch (failure) {
      if (isOpen()) setError(messageOf(failure, 'دریافت تنظیمات AI ناموفق بود'));
    }
    if (isOpen()) setLoading(false);
  });

  const save = async () => {
    const settings = readAiSettings(draft, isStoredKnown);
    if (typeof settings === 'string') return setError(settings);
    setSaving(true);
    setError(null);
    setNotice(null);
    try {
      take(await patchAdminAiSettings(token, settings));
      setNotice('تنظیمات AvalAI ذخیره شد');
      setTestResult(null);
    } catch (failure) {
      setError(messageOf(failure, 'ذخیره تنظیمات AI ناموفق بود'));
    }
    setSaving(false);
  };

  const test = async () => {
    setTesting(true);
    setTestResult(null);
    try {
      setTestResult(await postAdminAiSettingsTest(token));
    } catch (failure) {
      setTestResult(messageOf(failure, 'تست API ناموفق بود.'));
    }
    setTesting(false);
  };

  return {
    saved,
    draft,
    change: (change: Partial<AiChatSettingsDraft>) => setDraft((held) => ({ ...held, ...change })),
    isLoading,
    isSaving,
    isTesting,
    error,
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
