import { useState } from 'react';
import { showFailure } from '#core/messages/showFailure.ts';
import { showToast } from '#core/messages/toastStore.ts';
import { patchAdminGameItem } from '#core/rest/staff/adminContent.ts';
import { readSessionToken } from '#core/session/store.ts';
import { itemImages } from '#cosmetics/itemImages.ts';
import type { AdminShopItem } from '#rules/records/staffContent.ts';
import { AppDialog } from '#ui/dialogs/AppDialog.tsx';
import { SelectField } from '#ui/fields/SelectField.tsx';
import { TextField } from '#ui/fields/TextField.tsx';
import { NumberField } from '../lists/NumberField.tsx';
import { SaveButtons } from '../lists/SaveButtons.tsx';
import { ItemThumbnail } from './ItemThumbnail.tsx';
import { readShopItemDraft, type ShopItemDraft, shopItemDraft } from './shopItemDraft.ts';

interface ShopItemDialogProps {
  /** Null while the dialog is closed. */
  item: AdminShopItem | null;
  onSaved: (item: AdminShopItem) => void;
  onClose: () => void;
}

export function ShopItemDialog({ item, onSaved, onClose }: ShopItemDialogProps) {
  const [isSaving, setSaving] = useState(false);
  // The closing dialog still shows its item.
  const [shown, setShown] = useState(item);
  if (item && item !== shown) setShown(item);

  const saveShopItem = async (draft: ShopItemDraft) => {
    const body = readShopItemDraft(draft);
    if (typeof body === 'string') return showToast(body);
    setSaving(true);
    try {
      onSaved(await patchAdminGameItem(readSessionToken(), draft.itemId, body));
      showToast('تنظیمات آیتم ذخیره شد', 'success');
      onClose();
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
      title="ویرایش آیتم شاپ"
    >
      {shown && <ShopItemForm item={shown} isSaving={isSaving} onSave={saveShopItem} onCancel={onClose} />}
    </AppDialog>
  );
}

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
