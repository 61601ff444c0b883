/*
 * Lets staff narrow the room list by who is seated: bots alone, humans alone or both together.
 * FilterDialog supplies a draft and a change function, and each checkbox reads and patches one
 * field of that draft. The boxes may be combined, and with none ticked no room is hidden.
 */
import { CheckRow } from '../lists/CheckRow.tsx';
import { FilterDialog } from '../lists/FilterDialog.tsx';
import { defaultRoomOccupancyFilter, type RoomOccupancyFilter } from './roomOccupancy.ts';

/**
 * The const assertion keeps each first item a literal key of the filter, which draft[field] needs
 * to type-check.
 */
const choices = [
  ['allBots', 'نمایش اتاق‌های همه ربات'],
  ['allHumans', 'نمایش اتاق‌های همه انسان'],
  ['mixed', 'نمایش اتاق‌های ربات و انسان'],
] as const;

interface RoomOccupancyFilterDialogProps {
  open: boolean;
  filter: RoomOccupancyFilter;
  onApply: (filter: RoomOccupancyFilter) => void;
  onClose: () => void;
}

export function RoomOccupancyFilterDialog(props: RoomOccupancyFilterDialogProps) {
  return (
    <FilterDialog {...props} title="فیلتر اتاق‌ها" defaults={defaultRoomOccupancyFilter}>
      {(draft, change) =>
        choices.map(([field, label]) => (
          <CheckRow
            key={field}
            label={label}
            checked={draft[field]}
            onChange={(checked) => change({ [field]: checked })}
          />
        ))
      }
    </FilterDialog>
  );
}
