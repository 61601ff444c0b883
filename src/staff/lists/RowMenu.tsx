import { use } from 'react';
import { DropdownMenu, type DropdownMenuItem } from '#ui/dialogs/DropdownMenu.tsx';
import { MoreMenuButton } from './MoreMenuButton.tsx';
import { HoldRows } from './RowList.tsx';

interface RowMenuProps {
  label: string;
  items: readonly DropdownMenuItem[];
}

/** The menu of a row of `RowList`, whose rows keep their places while it is open. */
export function RowMenu({ label, items }: RowMenuProps) {
  const holdRows = use(HoldRows);
  return (
    <DropdownMenu
      align="start"
      trigger={<MoreMenuButton label={label} />}
      items={items}
      onOpenChange={holdRows}
    />
  );
}
