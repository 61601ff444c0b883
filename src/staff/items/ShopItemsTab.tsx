/*
 * Shows the shop catalogue to staff in two subtabs, an editable list and previews. The items are
 * loaded once for both, and a saved item replaces its old record in that shared data, so the
 * previews get the new version too. The list part keeps track of which item is being edited.
 */
import { useState } from 'react';
import { getAdminGameItems } from '#core/rest/staff/adminContent.ts';
import type { AdminShopItem } from '#rules/records/staffContent.ts';
import { ErrorNotice, ListNotice } from '../lists/ListNotice.tsx';
import { Subtabs } from '../lists/Subtabs.tsx';
import { useStaffData } from '../lists/useStaffData.ts';
import { ItemPreviews } from './previews/ItemPreviews.tsx';
import type { PreviewSubject } from './previews/previewSubjects.ts';
import { ShopItemDialog } from './ShopItemDialog.tsx';
import { ShopItemRow } from './ShopItemRow.tsx';

/**
 * The literal keys from "as const" form the type of the subtab state, so a new tab extends that
 * type by itself.
 */
const subtabs = [
  { key: 'items', label: 'آیتم‌ها' },
  { key: 'previews', label: 'پیش‌نمایش شاپ' },
] as const;

export function ShopItemsTab() {
  const {
    data: items = [],
    setData,
    isLoading,
    error,
  } = useStaffData({
    queryKey: ['admin-game-items'],
    load: getAdminGameItems,
    fallbackError: 'بارگذاری آیتم‌های شاپ ناموفق بود',
  });
  // The tab's state stands before the early returns, since React needs the same hooks at each
  // render.
  const [subtab, setSubtab] = useState<(typeof subtabs)[number]['key']>('items');
  /** Kept while the items are shown. */
  const [subject, setSubject] = useState<PreviewSubject | null>(null);

  if (isLoading) return <ListNotice text="در حال بارگذاری آیتم‌های شاپ..." />;
  // An error takes the whole tab only when there are no items; otherwise the list stays usable
  // below the notice.
  if (error && items.length === 0) return <ErrorNotice text={error} />;
  return (
    <>
      <Subtabs tabs={subtabs} current={subtab} onChange={setSubtab} />
      {subtab === 'previews' ? (
        <ItemPreviews items={items} subject={subject} onChoose={setSubject} />
      ) : (
        <>
          {error && <ErrorNotice text={error} />}
          <ShopItemList
            items={items}
            onSaved={(saved) => setData((held) => held?.map((item) => (item.id === saved.id ? saved : item)))}
          />
        </>
      )}
    </>
  );
}

interface ShopItemListProps {
  items: readonly AdminShopItem[];
  onSaved: (item: AdminShopItem) => void;
}

/**
 * Mounted only while its subtab is chosen, so switching to the previews drops the open edit.
 */
function ShopItemList({ items, onSaved }: ShopItemListProps) {
  // Holds the record as it was when the menu was used; null keeps the dialog closed.
  const [edited, setEdited] = useState<AdminShopItem | null>(null);
  return (
    <>
      <p className="px-1 text-xs leading-5 font-bold text-ink/70">
        آیتم‌های کاتالوگ فروشگاه را مدیریت کنید. آیتم‌های غیرفعال در شاپ نمایش داده نمی‌شوند؛ کاربرانی که قبلاً
        خریده‌اند همچنان می‌توانند از آن‌ها استفاده کنند.
      </p>
      {items.length === 0 ? (
        <ListNotice text="هیچ آیتمی در کاتالوگ تعریف نشده است." />
      ) : (
        <ul className="grid min-h-0 flex-1 auto-rows-min grid-cols-1 gap-1.5 overflow-y-auto overscroll-contain rounded-xl lg:grid-cols-2">
          {items.map((item) => (
            <ShopItemRow key={item.id} item={item} onEdit={() => setEdited(item)} />
          ))}
        </ul>
      )}
      <ShopItemDialog item={edited} onSaved={onSaved} onClose={() => setEdited(null)} />
    </>
  );
}
