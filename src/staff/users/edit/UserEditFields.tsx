import type { LocationRecord } from '#runtime/rules/records/account.ts';
import type { AdminUserRecord } from '#runtime/rules/records/staffPeople.ts';
import { SelectField } from '#ui/fields/SelectField.tsx';
import { TextField } from '#ui/fields/TextField.tsx';
import { PlaceFields } from '../PlaceFields.tsx';
import type { NumberField, UserEditDraft } from './userEditDraft.ts';

interface UserEditFieldsProps {
  user: AdminUserRecord;
  draft: UserEditDraft;
  provinces: readonly LocationRecord[];
  onChange: (change: Partial<UserEditDraft>) => void;
}

const genders = [
  { value: 'male', label: 'مرد' },
  { value: 'female', label: 'زن' },
] as const;

const roles = [
  { value: 'normal', label: 'عادی' },
  { value: 'observer', label: 'ناظر' },
] as const;

export function UserEditFields({ user, draft, provinces, onChange }: UserEditFieldsProps) {
  const numberField = (field: NumberField, label: string, least = 0) => (
    <TextField
      size="sm"
      type="number"
      dir="ltr"
      inputMode="numeric"
      min={least}
      label={label}
      value={draft[field]}
      onChange={(event) => onChange({ [field]: event.target.value })}
    />
  );

  return (
    <>
      <TextField
        size="sm"
        label="نام کامل"
        placeholder="نام کامل"
        value={draft.fullName}
        onChange={(event) => onChange({ fullName: event.target.value })}
      />
      <div className="grid grid-cols-2 gap-2 sm:grid-cols-[1.5fr_1fr_1fr]">
        <TextField
          size="sm"
          type="tel"
          dir="ltr"
          label="شماره"
          placeholder="09xxxxxxxxx"
          className="col-span-2 sm:col-span-1"
          value={draft.phone}
          onChange={(event) => onChange({ phone: event.target.value })}
        />
        <SelectField
          size="sm"
          label="جنسیت"
          placeholder="---"
          options={genders}
          value={draft.gender}
          onChange={(event) =>
            onChange({ gender: genders.find(({ value }) => value === event.target.value)?.value ?? '' })
          }
        />
        {user.role === 'admin' ? (
          <SelectField
            size="sm"
            label="سمت"
            options={[{ value: 'admin', label: 'ادمین' }]}
            value="admin"
            disabled
          />
        ) : (
          <SelectField
            size="sm"
            label="سمت"
            options={roles}
            value={draft.role}
            onChange={(event) =>
              onChange({ role: event.target.value === 'observer' ? 'observer' : 'normal' })
            }
          />
        )}
      </div>
      {(user.role === 'admin' || draft.role === 'observer') && (
        <SelectField
          size="sm"
          label="تیک ادمین / ناظر"
          options={[
            { value: 'on', label: 'نمایش به کاربران' },
            { value: 'off', label: 'مخفی از کاربران' },
          ]}
          value={draft.showStaffBadge ? 'on' : 'off'}
          onChange={(event) => onChange({ showStaffBadge: event.target.value === 'on' })}
        />
      )}
      <div className="grid grid-cols-[1.4fr_1fr_1fr] gap-2">
        <SelectField
          size="sm"
          label="Super VIP"
          options={[
            { value: 'off', label: 'عادی' },
            { value: 'on', label: 'Super VIP' },
          ]}
          value={draft.superVip ? 'on' : 'off'}
          onChange={(event) => onChange({ superVip: event.target.value === 'on' })}
        />
        {numberField('xp', 'XP')}
        {numberField('gem', 'Gem')}
      </div>
      <PlaceFields province={draft.province} city={draft.city} provinces={provinces} onChange={onChange} />
      <TextField
        size="sm"
        dir="ltr"
        label="تاریخ تولد شمسی"
        placeholder="1370-01-01"
        value={draft.birthDateShamsi}
        onChange={(event) => onChange({ birthDateShamsi: event.target.value })}
      />
      <div className="grid grid-cols-3 gap-2">
        {numberField('castleLevel', 'سطح قلعه', 1)}
        {numberField('xpMinerLevel', 'ماینر XP')}
        {numberField('gemMinerLevel', 'ماینر Gem')}
      </div>
      <TextField
        size="sm"
        multiline
        rows={3}
        label="بیو"
        placeholder="بیو"
        value={draft.bio}
        onChange={(event) => onChange({ bio: event.target.value })}
      />
    </>
  );
}
