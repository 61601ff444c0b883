/*
 * Shows one shop item as a row with its thumbnail, name, description line, and chips for
 * visibility and gem price. It holds no state and sends nothing: the menu's single entry calls
 * onEdit, and the parent list decides what opens. Long names and descriptions are cut off so that
 * the menu keeps its place.
 */
import type { AdminShopItem } from '#rules/records/staffContent.ts';
import { formatNumber } from '#ui/text/format.ts';
import { RowMenu } from '../lists/RowMenu.tsx';
import { StaffChip } from '../lists/StaffChip.tsx';
import { ItemThumbnail } from './ItemThumbnail.tsx';
import { describeShopItemLine } from './itemLabels.ts';

export function ShopItemRow({ item, onEdit }: { item: AdminShopItem; onEdit: () => void }) {
  return (
    <li className="flex items-center gap-2.5 rounded-xl bg-white p-2">
      <ItemThumbnail item={item} />
      <div className="min-w-0 flex-1">
        <p className="truncate text-[15px] font-bold">{item.name}</p>
        <p className="truncate text-xs font-bold text-ink/70">{describeShopItemLine(item)}</p>
        <p className="mt-1 flex gap-1">
          <StaffChip text={item.isActive ? 'فعال' : 'غیر فعال'} tone={item.isActive ? 'green' : 'grey'} />
          <StaffChip text={`${formatNumber(item.priceGems)} جم`} tone="blue" />
        </p>
      </div>
      <RowMenu label={`منوی ${item.name}`} items={[{ label: 'ویرایش', onClick: onEdit }]} />
    </li>
  );
}
