import { type ReactNode, useState } from 'react';
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { AppDialog } from '#ui/dialogs/AppDialog.tsx';

interface FilterDialogProps<Filter> {
  open: boolean;
  title: string;
  filter: Filter;
  defaults: Filter;
  onApply: (filter: Filter) => void;
  onClose: () => void;
  /** The fields of the draft. */
  children: (draft: Filter, change: (change: Partial<Filter>) => void) => ReactNode;
  /** Below the buttons; not part of the filter. */
  footer?: ReactNode;
}

/** Edits a copy of a list's filter until it is applied. */
export function FilterDialog<Filter extends object>({
  open,
  title,
  onClose,
  ...form
}: FilterDialogProps<Filter>) {
  return (
    <AppDialog open={open} onClose={onClose} title={title}>
      <FilterForm {...form} onClose={onClose} />
    </AppDialog>
  );
}

/** Mounted at each opening, with a new draft. */
function FilterForm<Filter extends object>({
  filter,
  defaults,
  onApply,
  onClose,
  children,
  footer,
}: Omit<FilterDialogProps<Filter>, 'open' | 'title'>) {
  const [draft, setDraft] = useState(filter);
  const finish = (next: Filter) => {
    onApply(next);
    onClose();
  };
  return (
    <>
      <div className="flex flex-col gap-3">
        {children(draft, (change) => setDraft((held) => ({ ...held, ...change })))}
      </div>
      <div className="mt-4 flex gap-2">
        <Button3D
          text="اعمال فیلتر"
          color="green"
          className="flex-1"
          height="40px"
          onClick={() => finish(draft)}
        />
        <Button3D text="پاک کردن" className="flex-1" height="40px" onClick={() => finish(defaults)} />
      </div>
      {footer}
    </>
  );
}
