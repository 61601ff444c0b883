import { useState } from 'react';
import { messageOf } from '#core/messages/messageOf.ts';
import { useLoad } from '../../lists/useLoad.ts';

interface ServerSetting<Value> {
  token: string;
  load: (token: string) => Promise<Value>;
  save: (token: string, value: Value) => Promise<Value>;
  /** Puts the server's value into the fields. */
  show: (value: Value) => void;
  loadFailure: string;
  saveFailure: string;
}

/** Loading and saving of one card; the card itself keeps what its fields hold. */
export function useServerSetting<Value>(setting: ServerSetting<Value>) {
  const { token } = setting;
  const [isLoading, setLoading] = useState(true);
  const [isSaving, setSaving] = useState(false);
  const [error, setError] = useState<string | null>(null);

  useLoad(token, async (isCurrent) => {
    setLoading(true);
    setError(null);
    try {
      const value = await setting.load(token);
      if (isCurrent()) setting.show(value);
    } catch (failure) {
      if (isCurrent()) setError(messageOf(failure, setting.loadFailure));
    }
    if (isCurrent()) setLoading(false);
  });

  /** Sends the value, or shows what is wrong with it. `onSaved` gets the server's answer. */
  const save = async (value: Value | string, onSaved: (saved: Value) => void) => {
    if (typeof value === 'string') return setError(value);
    setSaving(true);
    setError(null);
    try {
      const saved = await setting.save(token, value);
      setting.show(saved);
      onSaved(saved);
    } catch (failure) {
      setError(messageOf(failure, setting.saveFailure));
    }
    setSaving(false);
  };

  return { isLoading, isSaving, isBusy: isLoading || isSaving, error, save };
}
