/*
 * Renders the inputs of a user's edit form without keeping any state. Inputs take their values
 * from `draft` and report an edit as a partial change through `onChange`; the owner merges it and
 * passes the new draft back down. Which controls appear depends on the stored role in `user` as
 * well as on the draft. Nothing is checked or converted here, so numbers travel as text until the
 * patch is built.
 */
import type { LocationRecord } from '#rules/records/account.ts';
import type { AdminUserRecord } from '#rules/records/staffPeople.ts';
import { SelectField } from '#ui/fields/SelectField.tsx';
import { TextField } from '#ui/fields/TextField.tsx';
import { NumberField } from '../../lists/NumberField.tsx';
import { PlaceFields } from '../PlaceFields.tsx';
import { BioField, BirthDateField, GenderField, LevelFields, SuperVipField } from './AccountFields.tsx';
import type { UserEditDraft } from './userEditDraft.ts';

interface UserEditFieldsProps {
  /**
   * Read only for its stored role, which the draft cannot express: `userEditDraftOf` turns an
   * administrator into 'normal'.
   */
  user: AdminUserRecord;
  draft: UserEditDraft;
  provinces: readonly LocationRecord[];
  onChange: (change: Partial<UserEditDraft>) => void;
}

/**
 * The roles that can be assigned here. 'admin' is left out, so nobody is promoted to it through
 * this form.
 */
const roles = [
  { value: 'normal', label: 'عادی' },
  { value: 'observer', label: 'ناظر' },
] as const;

export function UserEditFields({ user, draft, provinces, onChange }: UserEditFieldsProps) {
  const account = { draft, onChange };
  // A stored administrator gets a disabled select with a fixed value, because `draft.role` would
  // read 'normal' for him. The badge choice follows the draft for observers, so it appears as soon
  // as 'observer' is picked, before saving, and goes when 'normal' is picked again.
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
        <GenderField {...account} />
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
        <SuperVipField {...account} />
        <NumberField label="XP" min={0} value={draft.xp} onChange={(xp) => onChange({ xp })} />
        <NumberField label="Gem" min={0} value={draft.gem} onChange={(gem) => onChange({ gem })} />
      </div>
      <PlaceFields province={draft.province} city={draft.city} provinces={provinces} onChange={onChange} />
      <BirthDateField {...account} />
      <LevelFields {...account} />
      <BioField {...account} />
    </>
  );
}
