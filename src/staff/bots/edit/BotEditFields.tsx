import { scoreMultiplierMax, scoreMultiplierScale } from '#runtime/rules/administrativeDefaults.ts';
import type { LocationRecord } from '#runtime/rules/records/account.ts';
import { SelectField } from '#ui/fields/SelectField.tsx';
import { TextField } from '#ui/fields/TextField.tsx';
import { PlaceFields } from '../../users/PlaceFields.tsx';
import type { BotEditDraft } from './botEditDraft.ts';

interface BotEditFieldsProps {
  draft: BotEditDraft;
  provinces: readonly LocationRecord[];
  onChange: (change: Partial<BotEditDraft>) => void;
}

const genders = [
  { value: 'male', label: 'مرد' },
  { value: 'female', label: 'زن' },
] as const;

const difficulties = [
  { value: 'easy', label: 'آسان' },
  { value: 'medium', label: 'متوسط' },
  { value: 'hard', label: 'سخت' },
] as const;

export function BotEditFields({ draft, provinces, onChange }: BotEditFieldsProps) {
  const levelField = (
    field: 'xp' | 'castleLevel' | 'xpMinerLevel' | 'gemMinerLevel',
    label: string,
    min = 0,
  ) => (
    <TextField
      size="sm"
      type="number"
      dir="ltr"
      inputMode="numeric"
      min={min}
      label={label}
      value={draft[field]}
      onChange={(event) => onChange({ [field]: event.target.value })}
    />
  );

  return (
    <>
      <TextField
        size="sm"
        dir="ltr"
        label="تاریخ تولد شمسی"
        placeholder="1370-01-01"
        value={draft.birthDateShamsi}
        onChange={(event) => onChange({ birthDateShamsi: event.target.value })}
      />
      <div className="grid grid-cols-3 gap-2">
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
        <SelectField
          size="sm"
          label="سختی"
          options={difficulties}
          value={draft.botDifficulty}
          onChange={(event) =>
            onChange({
              botDifficulty: difficulties.find(({ value }) => value === event.target.value)?.value,
            })
          }
        />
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
      </div>
      {levelField('xp', 'امتیاز جدول')}
      <p className="-mt-2 text-xs font-bold text-ink/65">امتیاز نمایش‌داده‌شده در جدول امتیازات جهانی</p>
      <TextField
        size="sm"
        type="number"
        dir="ltr"
        inputMode="decimal"
        min={0}
        max={scoreMultiplierMax}
        step={1 / scoreMultiplierScale}
        label="ضریب امتیاز ربات"
        hint="ضریب ۲ یعنی امتیاز هر بازی دو برابر ثبت می‌شود."
        value={draft.scoreMultiplier}
        onChange={(event) => onChange({ scoreMultiplier: event.target.value })}
      />
      <div className="grid grid-cols-3 gap-2">
        {levelField('castleLevel', 'سطح قلعه', 1)}
        {levelField('xpMinerLevel', 'ماینر XP')}
        {levelField('gemMinerLevel', 'ماینر Gem')}
      </div>
      <PlaceFields province={draft.province} city={draft.city} provinces={provinces} onChange={onChange} />
      <TextField
        size="sm"
        multiline
        rows={3}
        label="بیو"
        placeholder="بیو"
        value={draft.bio}
        onChange={(event) => onChange({ bio: event.target.value })}
      />
      <TextField
        size="sm"
        label="نام واقعی"
        placeholder="مثلاً نیلوفر احمدی"
        maxLength={128}
        value={draft.botRealName}
        onChange={(event) => onChange({ botRealName: event.target.value })}
      />
    </>
  );
}
