import { useState } from 'react';
import { messageOf } from '#core/messages/messageOf.ts';
import { readSessionToken } from '#core/session/store.ts';
import { useStaffData } from '../../lists/useStaffData.ts';

interface ServerSetting<Value, Fields extends object, Patch> {
  /** Of the settings in the query cache. */
  name: string;
  load: (token: string, signal: AbortSignal) => Promise<Value>;
  save: (token: string, patch: Patch) => Promise<Value>;
  /** What the fields hold before the server has answered, and when it fails. */
  initial: Fields;
  fieldsOf: (value: Value) => Fields;
  loadFailure: string;
  saveFailure: string;
}

/** The fields of a form with settings: they hold the server's value until something is typed. */
export function useServerSetting<Value, Fields extends object, Patch = Value>(
  setting: ServerSetting<Value, Fields, Patch>,
) {
  const loaded = useStaffData({
    queryKey: ['admin-setting', setting.name],
    load: setting.load,
    fallbackError: setting.loadFailure,
  });
  const [typed, setTyped] = useState<Partial<Fields>>({});
  const [isSaving, setSaving] = useState(false);
  const [saveError, setSaveError] = useState<string | null>(null);
  const { data: saved, isLoading } = loaded;

  /** Sends the patch, or shows what is wrong with it. `onSaved` gets the server's answer. */
  const save = async (patch: Patch | string, onSaved: (answer: Value) => void) => {
    if (typeof patch === 'string') return setSaveError(patch);
    setSaving(true);
    setSaveError(null);
    try {
      const answer = await setting.save(readSessionToken(), patch);
      loaded.setData(() => answer);
      setTyped({});
      onSaved(answer);
    } catch (failure) {
      setSaveError(messageOf(failure, setting.saveFailure));
    }
    setSaving(false);
  };

  return {
    /** Undefined until the server has answered. */
    saved,
    fields: { ...(saved === undefined ? setting.initial : setting.fieldsOf(saved)), ...typed },
    change: (change: Partial<Fields>) => setTyped((held) => ({ ...held, ...change })),
    isLoading,
    isSaving,
    error: isSaving ? null : (saveError ?? loaded.error),
    save,
    reload: loaded.reload,
  };
}
