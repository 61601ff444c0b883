/*
 * Builds the filter form of the user list from two tables: one maps each select field's values to
 * texts, the other gives the fields their labels. FilterDialog hands the form a draft and a
 * `change` function, and each input reports only its own field. The phone search is free text, so
 * it stands outside the tables.
 */
import { SelectField } from '#ui/fields/SelectField.tsx';
import { TextField } from '#ui/fields/TextField.tsx';
import { FilterDialog } from '../lists/FilterDialog.tsx';
import { defaultUserListFilter, type UserListFilter } from './userListFilter.ts';

/** The choices of each select field, by value. */
const choices = {
  online: { any: 'همه', yes: 'آنلاین', no: 'آفلاین' },
  role: { any: 'همه', normal: 'عادی', observer: 'ناظر', admin: 'ادمین' },
  superVip: { any: 'همه', yes: 'دارد', no: 'ندارد' },
  sortBy: {
    onlinePriority: 'آنلاین‌ها، سپس آخرین حضور',
    registeredAt: 'جدیدترین ثبت‌نام',
    lastLoginAt: 'آخرین ورود به برنامه',
  },
} satisfies { [Field in keyof UserListFilter]?: Record<UserListFilter[Field], string> };

/**
 * Shown in this order. Each name must also be a key of `choices`, where the options are read:
 * `online` yields any, yes and no, in the order written there.
 */
const fields = [
  ['online', 'وضعیت آنلاین'],
  ['role', 'نقش کاربر'],
  ['superVip', 'Super VIP'],
  ['sortBy', 'مرتب‌سازی'],
] as const;

interface UserListFilterDialogProps {
  open: boolean;
  filter: UserListFilter;
  onApply: (filter: UserListFilter) => void;
  onClose: () => void;
}

export function UserListFilterDialog(props: UserListFilterDialogProps) {
  return (
    <FilterDialog {...props} title="فیلتر کاربران" defaults={defaultUserListFilter}>
      {(draft, change) => (
        <>
          <TextField
            size="sm"
            label="جست‌وجو با شماره تماس"
            type="tel"
            dir="ltr"
            value={draft.phoneQuery}
            onChange={(event) => change({ phoneQuery: event.target.value })}
          />
          {fields.map(([field, label]) => (
            <SelectField
              key={field}
              size="sm"
              label={label}
              value={draft[field]}
              options={Object.entries(choices[field]).map(([value, text]) => ({ value, label: text }))}
              onChange={(event) => change({ [field]: event.target.value })}
            />
          ))}
        </>
      )}
    </FilterDialog>
  );
}
