/*
 * Renders the bot list's filter form inside the shared FilterDialog, which supplies a draft and a
 * change function to the render callback. Two local helpers build the selects and the age inputs,
 * each reading one draft field and writing back a change for that field alone. Sorting is the
 * exception to the draft flow: picking an order also calls onApply directly.
 */
import { SelectField } from '#ui/fields/SelectField.tsx';
import { FilterDialog } from '../lists/FilterDialog.tsx';
import { NumberField } from '../lists/NumberField.tsx';
import { type BotListFilter, defaultBotListFilter } from './botListFilter.ts';

/**
 * The literal types kept by "as const" let select check these values against the type of the
 * filter field they are used for.
 */
const anyYesNoOptions = [
  { value: 'any', label: 'همه' },
  { value: 'yes', label: 'بله' },
  { value: 'no', label: 'خیر' },
] as const;

const genderOptions = [
  { value: 'any', label: 'همه' },
  { value: 'female', label: 'زن' },
  { value: 'male', label: 'مرد' },
] as const;

const sortOptions = [
  { value: 'createdAt', label: 'تاریخ ایجاد' },
  { value: 'friendRequests', label: 'بیشترین درخواست دوستی' },
  { value: 'xp', label: 'بیشترین امتیاز' },
] as const;

interface BotFilterDialogProps {
  open: boolean;
  filter: BotListFilter;
  /**
   * Also called while the dialog stays open, when a sort order is picked, so it must not be taken
   * as a sign that editing has ended.
   */
  onApply: (filter: BotListFilter) => void;
  onClose: () => void;
}

export function BotFilterDialog(props: BotFilterDialogProps) {
  return (
    <FilterDialog {...props} title="فیلتر ربات‌ها" defaults={defaultBotListFilter}>
      {(draft, change) => {
        // Field ties the options and the callback to the type of one filter property, so gender
        // options cannot be passed for sortBy.
        const select = <Field extends keyof BotListFilter>(
          field: Field,
          label: string,
          options: readonly { value: BotListFilter[Field]; label: string }[],
          onSelected?: (value: BotListFilter[Field]) => void,
        ) => (
          <SelectField
            size="sm"
            label={label}
            options={options}
            value={draft[field]}
            onChange={(event) => {
              // The event carries a plain string. Looking it up in the options recovers the typed
              // value, and a string matching none of them changes nothing.
              const chosen = options.find(({ value }) => value === event.target.value);
              if (!chosen) return;
              change({ [field]: chosen.value });
              onSelected?.(chosen.value);
            }}
          />
        );
        // Text is stored as typed, without conversion; blank or unfinished input is interpreted
        // later, when the list is filtered.
        const age = (field: 'ageMin' | 'ageMax', label: string, placeholder: string) => (
          <NumberField
            min={1}
            max={120}
            label={label}
            placeholder={placeholder}
            value={draft[field]}
            onChange={(text) => change({ [field]: text })}
          />
        );
        // The sort callback spreads props.filter, not the draft, so other edits stay unapplied. If
        // the draft has gender "female" while the applied filter has "any", picking "xp" applies
        // "any" with "xp", and "female" remains in the draft only.
        return (
          <>
            <div className="grid grid-cols-3 gap-2">
              {select('gender', 'جنسیت', genderOptions)}
              {select('hasBio', 'بیو', anyYesNoOptions)}
              {select('hasCustomName', 'نام', anyYesNoOptions)}
            </div>
            <p className="text-xs font-bold text-ink/70">نام: خیر = پیش‌فرض مثل «ربات ۱۲۳۴»</p>
            <div className="grid grid-cols-2 gap-2">
              {age('ageMin', 'حداقل سن', '۱۰')}
              {age('ageMax', 'حداکثر سن', '۴۰')}
            </div>
            <div className="grid grid-cols-3 gap-2">
              {select('hasProvince', 'استان', anyYesNoOptions)}
              {select('hasCity', 'شهر', anyYesNoOptions)}
              {select('hasAvatar', 'پروفایل', anyYesNoOptions)}
            </div>
            {/* The list is sorted at once, behind the dialog. */}
            {select('sortBy', 'اولویت نمایش', sortOptions, (sortBy) =>
              props.onApply({ ...props.filter, sortBy }),
            )}
          </>
        );
      }}
    </FilterDialog>
  );
}
