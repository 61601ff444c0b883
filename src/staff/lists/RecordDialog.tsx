import { type ReactNode, useState } from 'react';
import { showFailure } from '#core/messages/showFailure.ts';
import { AppDialog } from '#ui/dialogs/AppDialog.tsx';

/** Runs the act, during which the dialog cannot be closed, and shows its failure. */
export type Save = (act: () => Promise<void>) => Promise<void>;

interface RecordDialogProps<Item> {
  /** What is edited; null while the dialog is closed. */
  item: Item | null;
  title: (item: Item) => string;
  onClose: () => void;
  /** The form, which is mounted at each opening. */
  children: (item: Item, saving: { isSaving: boolean; save: Save }) => ReactNode;
}

/** Edits one row of a list. */
export function RecordDialog<Item>({ item, title, onClose, children }: RecordDialogProps<Item>) {
  const [isSaving, setSaving] = useState(false);
  // The closing dialog still shows its item.
  const [shown, setShown] = useState(item);
  if (item !== null && item !== shown) setShown(item);

  const save: Save = async (act) => {
    setSaving(true);
    try {
      await act();
    } catch (failure) {
      showFailure(failure, 'ذخیره ناموفق بود');
    }
    setSaving(false);
  };

  return (
    <AppDialog
      open={item !== null}
      onClose={onClose}
      dismissible={!isSaving}
      avatarType={5}
      title={shown === null ? '' : title(shown)}
    >
      {shown !== null && children(shown, { isSaving, save })}
    </AppDialog>
  );
}
