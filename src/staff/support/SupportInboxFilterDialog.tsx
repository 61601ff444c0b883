import { CheckRow } from '../lists/CheckRow.tsx';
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
      {(draft, change) =>
        supportInboxFilterOptions.map(({ key, label }) => (
          <CheckRow
            key={key}
            label={label}
            checked={draft[key]}
            onChange={(checked) => change({ [key]: checked })}
          />
        ))
      }
    </FilterDialog>
  );
}
