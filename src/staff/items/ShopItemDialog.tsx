/*
 * Lets staff edit the name, gem price and visibility of a shop item. The form collects a draft as
 * typed; the outer component turns it into a request body or an error text, sends it and hands the
 * server's record to onSaved. RecordDialog provides the saving state that disables the fields.
 */
import { useState } from 'react';
import { showToast } from '#core/messages/toastStore.ts';
import { patchAdminGameItem } from '#core/rest/staff/adminContent.ts';
import { readSessionToken } from '#core/session/store.ts';
import { itemImages } from '#cosmetics/itemImages.ts';
import type { AdminShopItem } from '#rules/records/staffContent.ts';
import { SelectField } from '#ui/fields/SelectField.tsx';
import { TextField } from '#ui/fields/TextField.tsx';
import { NumberField } from '../lists/NumberField.tsx';
import { RecordDialog, type Save } from '../lists/RecordDialog.tsx';
import { SaveButtons } from '../lists/SaveButtons.tsx';
import { ItemThumbnail } from './ItemThumbnail.tsx';
import { readShopItemDraft, type ShopItemDraft, shopItemDraft } from './shopItemDraft.ts';

interface ShopItemDialogProps {
  /** Null while the dialog is closed. */
  item: AdminShopItem | null;
  /**
   * Receives the record as the server answered it, not the draft.
   */
  onSaved: (item: AdminShopItem) => void;
  onClose: () => void;
}

export function ShopItemDialog({ item, onSaved, onClose }: ShopItemDialogProps) {
  const saveShopItem = (draft: ShopItemDraft, save: Save) => {
    const body = readShopItemDraft(draft);
    // readShopItemDraft answers with a string when the draft cannot be used, and that string is
    // the message to show. Nothing is sent, and the form stays open.
    if (typeof body === 'string') return showToast(body);
    void save(async () => {
      // The order matters: if the request fails, the steps after it are skipped, so the list keeps
      // its old record and the dialog does not close.
      onSaved(await patchAdminGameItem(readSessionToken(), draft.itemId, body));
      showToast('تنظیمات آیتم ذخیره شد', 'success');
      onClose();
    });
  };

  return (
    <RecordDialog item={item} title={() => 'ویرایش آیتم شاپ'} onClose={onClose}>
      {(shown, { isSaving, save }) => (
        <ShopItemForm
          item={shown}
          isSaving={isSaving}
          onSave={(draft) => saveShopItem(draft, save)}
          onCancel={onClose}
        />
      )}
    </RecordDialog>
  );
}

/**
 * The select works with text, so the boolean isActive is mapped to "yes" and "no" and back by
 * comparing with "yes".
 */
const activityOptions = [
  { value: 'yes', label: 'فعال (نمایش در شاپ)' },
  { value: 'no', label: 'غیر فعال (مخفی از شاپ)' },
];

interface ShopItemFormProps {
  item: AdminShopItem;
  isSaving: boolean;
  onSave: (draft: ShopItemDraft) => void;
  onCancel: () => void;
}

/** Mounted at each opening, with a new draft. */
function ShopItemForm({ item, isSaving, onSave, onCancel }: ShopItemFormProps) {
  // Built once per mount from the item, so a later change of the prop does not overwrite what has
  // been typed.
  const [draft, setDraft] = useState(() => shopItemDraft(item));
  const change = (part: Partial<ShopItemDraft>) => setDraft((held) => ({ ...held, ...part }));
  return (
    <div className="flex flex-col gap-3">
      {itemImages[item.id] && <ItemThumbnail item={item} className="size-28 self-center" />}
      <TextField
        size="sm"
        label="نام"
        disabled={isSaving}
        value={draft.name}
        onChange={(event) => change({ name: event.target.value })}
      />
      <NumberField
        min={1}
        label="قیمت (جم)"
        disabled={isSaving}
        value={draft.priceGems}
        onChange={(text) => change({ priceGems: text })}
      />
      <SelectField
        size="sm"
        label="وضعیت"
        disabled={isSaving}
        options={activityOptions}
        value={draft.isActive ? 'yes' : 'no'}
        onChange={(event) => change({ isActive: event.target.value === 'yes' })}
      />
      <SaveButtons isSaving={isSaving} onSave={() => onSave(draft)} onCancel={onCancel} />
    </div>
  );
}
