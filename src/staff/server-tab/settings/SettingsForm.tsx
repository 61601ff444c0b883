/*
 * Gives settings cards a common body: a loading text first, then the card's fields with the error
 * and the save button below them.
 */
import type { ReactNode } from 'react';
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { CardError } from '../StaffCard.tsx';

interface SettingsFormProps {
  isLoading: boolean;
  isSaving: boolean;
  error: string | null;
  onSave: () => void;
  children: ReactNode;
}

/** Fields, failure and save button of a card. */
export function SettingsForm({ isLoading, isSaving, error, onSave, children }: SettingsFormProps) {
  // The fields are not rendered until loading ends, so nobody can type over values that are still
  // to come.
  if (isLoading) return <p className="py-6 text-center text-sm font-bold text-ink/70">در حال بارگذاری...</p>;
  return (
    <>
      {children}
      <CardError text={error} />
      <Button3D
        text={isSaving ? 'در حال ذخیره...' : 'ذخیره'}
        color="green"
        height="38px"
        disabled={isSaving}
        onClick={onSave}
      />
    </>
  );
}
