/*
 * Fits the shared filter dialog to the support inbox. The check rows edit a draft handed out by
 * `FilterDialog`, and `onApply` takes the resulting filter. The name editor in the footer saves by
 * its own button, apart from that draft.
 */
import { CheckRows } from '../lists/CheckRow.tsx';
import { FilterDialog } from '../lists/FilterDialog.tsx';
import { AgentNameEditor } from './AgentNameEditor.tsx';
import {
  defaultSupportInboxFilter,
  type SupportInboxFilter,
  supportInboxFilterOptions,
} from './supportInboxFilter.ts';

interface SupportInboxFilterDialogProps {
  open: boolean;
  filter: SupportInboxFilter;
  onApply: (filter: SupportInboxFilter) => void;
  onClose: () => void;
}

export function SupportInboxFilterDialog(dialog: SupportInboxFilterDialogProps) {
  return (
    <FilterDialog
      {...dialog}
      title="فیلتر گفت‌وگوهای پشتیبانی"
      defaults={defaultSupportInboxFilter}
      footer={<AgentNameEditor />}
    >
      {(draft, change) => <CheckRows options={supportInboxFilterOptions} checked={draft} onChange={change} />}
    </FilterDialog>
  );
}
