/*
 * Provides the form fields that accounts of players and bots share. Each one is controlled: it
 * shows its value from the draft and reports an edit as a partial change, leaving it to the parent
 * to merge that into the draft. Nothing is validated or sent here.
 */
import { SelectField } from '#ui/fields/SelectField.tsx';
import { TextField } from '#ui/fields/TextField.tsx';
import { NumberField } from '../../lists/NumberField.tsx';

/** What players and bots have alike, as typed. */
interface AccountDraft {
  birthDateShamsi: string;
  /**
   * The empty string stands for no choice and shows the placeholder.
   */
  gender: 'male' | 'female' | '';
  superVip: boolean;
  /**
   * Levels are held as text, so a field can be empty or half typed while it is edited. The castle
   * field passes a minimum of 1, the miner fields 0.
   */
  castleLevel: string;
  xpMinerLevel: string;
  gemMinerLevel: string;
  bio: string;
}

interface AccountFieldProps {
  draft: AccountDraft;
  /**
   * Receives only the edited field, such as `{ bio }`, so it must be merged and not replace the
   * draft.
   */
  onChange: (change: Partial<AccountDraft>) => void;
}

const genders = [
  { value: 'male', label: 'مرد' },
  { value: 'female', label: 'زن' },
] as const;

const superVipOptions = [
  { value: 'off', label: 'عادی' },
  { value: 'on', label: 'Super VIP' },
];

export const BirthDateField = ({ draft, onChange }: AccountFieldProps) => (
  <TextField
    size="sm"
    dir="ltr"
    label="تاریخ تولد شمسی"
    placeholder="1370-01-01"
    value={draft.birthDateShamsi}
    onChange={(event) => onChange({ birthDateShamsi: event.target.value })}
  />
);

/**
 * The event gives a plain string, and the lookup in `genders` narrows it to the allowed values:
 * 'female' stays 'female', while the placeholder or any other text becomes ''.
 */
export const GenderField = ({ draft, onChange }: AccountFieldProps) => (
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
);

/**
 * A select works with strings, so the boolean is mapped to 'on' or 'off' and back.
 */
export const SuperVipField = ({ draft, onChange }: AccountFieldProps) => (
  <SelectField
    size="sm"
    label="Super VIP"
    options={superVipOptions}
    value={draft.superVip ? 'on' : 'off'}
    onChange={(event) => onChange({ superVip: event.target.value === 'on' })}
  />
);

/** Levels of the castle and its miners. */
export const LevelFields = ({ draft, onChange }: AccountFieldProps) => (
  <div className="grid grid-cols-3 gap-2">
    <NumberField
      label="سطح قلعه"
      min={1}
      value={draft.castleLevel}
      onChange={(castleLevel) => onChange({ castleLevel })}
    />
    <NumberField
      label="ماینر XP"
      min={0}
      value={draft.xpMinerLevel}
      onChange={(xpMinerLevel) => onChange({ xpMinerLevel })}
    />
    <NumberField
      label="ماینر Gem"
      min={0}
      value={draft.gemMinerLevel}
      onChange={(gemMinerLevel) => onChange({ gemMinerLevel })}
    />
  </div>
);

/**
 * Asks for a draft with just `bio`, so a form without the other account fields can use it too.
 */
export const BioField = ({
  draft,
  onChange,
}: {
  draft: { bio: string };
  onChange: (change: { bio: string }) => void;
}) => (
  <TextField
    size="sm"
    multiline
    rows={3}
    label="بیو"
    placeholder="بیو"
    value={draft.bio}
    onChange={(event) => onChange({ bio: event.target.value })}
  />
);
