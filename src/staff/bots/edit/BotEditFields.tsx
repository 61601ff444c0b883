/*
 * Lays out the editable fields of a bot below its name and pictures, reusing the shared account
 * fields and adding difficulty, table score, score multiplier and real name. It holds no state:
 * values are read from the draft, and edits go up through onChange. Validation and conversion to a
 * patch happen elsewhere.
 */
import { scoreMultiplierMax, scoreMultiplierScale } from '#rules/administrativeDefaults.ts';
import type { LocationRecord } from '#rules/records/account.ts';
import { SelectField } from '#ui/fields/SelectField.tsx';
import { TextField } from '#ui/fields/TextField.tsx';
import { NumberField } from '../../lists/NumberField.tsx';
import {
  BioField,
  BirthDateField,
  GenderField,
  LevelFields,
  SuperVipField,
} from '../../users/edit/AccountFields.tsx';
import { PlaceFields } from '../../users/PlaceFields.tsx';
import type { BotEditDraft } from './botEditDraft.ts';

interface BotEditFieldsProps {
  draft: BotEditDraft;
  provinces: readonly LocationRecord[];
  /**
   * Receives only the changed properties, so the owner must merge them into the draft; replacing
   * the draft would lose the other fields.
   */
  onChange: (change: Partial<BotEditDraft>) => void;
}

/**
 * The select's string is looked up here to regain its literal type. A value matching no entry sets
 * botDifficulty to undefined.
 */
const difficulties = [
  { value: 'easy', label: 'آسان' },
  { value: 'medium', label: 'متوسط' },
  { value: 'hard', label: 'سخت' },
] as const;

export function BotEditFields({ draft, provinces, onChange }: BotEditFieldsProps) {
  // Bundles the two props that the shared account fields take, so they all edit the same draft.
  const account = { draft, onChange };
  // Numeric inputs pass their text on unconverted, so a cleared field can stay blank while typing.
  // The multiplier's step is the inverse of the scale: a scale of 100 would give steps of 0.01.
  return (
    <>
      <BirthDateField {...account} />
      <div className="grid grid-cols-3 gap-2">
        <GenderField {...account} />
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
        <SuperVipField {...account} />
      </div>
      <NumberField label="امتیاز جدول" min={0} value={draft.xp} onChange={(xp) => onChange({ xp })} />
      <p className="-mt-2 text-xs font-bold text-ink/70">امتیاز نمایش‌داده‌شده در جدول امتیازات جهانی</p>
      <NumberField
        label="ضریب امتیاز ربات"
        hint="ضریب ۲ یعنی امتیاز هر بازی دو برابر ثبت می‌شود."
        min={0}
        max={scoreMultiplierMax}
        step={1 / scoreMultiplierScale}
        value={draft.scoreMultiplier}
        onChange={(scoreMultiplier) => onChange({ scoreMultiplier })}
      />
      <LevelFields {...account} />
      <PlaceFields province={draft.province} city={draft.city} provinces={provinces} onChange={onChange} />
      <BioField {...account} />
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
