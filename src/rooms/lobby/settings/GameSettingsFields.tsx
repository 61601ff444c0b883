import { ticTacToeBoardSizes } from '#runtime/rules/records/room.ts';
import { SelectField } from '#ui/fields/SelectField.tsx';
import { TextField } from '#ui/fields/TextField.tsx';
import type { SettingsDraft } from './roomSettings.ts';

interface GameSettingsFieldsProps {
  gameSlug: string;
  draft: SettingsDraft;
  onChange: (patch: Partial<SettingsDraft>) => void;
}

const boardSizes = ticTacToeBoardSizes.map((size) => ({ value: String(size), label: `${size} x ${size}` }));

/** The settings that only some games have. */
export function GameSettingsFields({ gameSlug, draft, onChange }: GameSettingsFieldsProps) {
  if (gameSlug === 'tic_tac_toe') {
    return (
      <>
        <TextField
          label="تعداد راند ها"
          type="number"
          min={1}
          max={10}
          dir="ltr"
          value={draft.rounds}
          onChange={(event) => onChange({ rounds: Number(event.target.value) })}
        />
        <SelectField
          label="Board size"
          hint="Only 3 x 3 is enabled for now."
          disabled
          value="3"
          options={boardSizes}
        />
      </>
    );
  }
  if (gameSlug === 'color_floor') {
    return (
      <label className="flex items-start gap-3 rounded-2xl bg-white/70 p-3">
        <input
          type="checkbox"
          className="mt-1 size-6 shrink-0 accent-leaf"
          checked={draft.fallingTiles}
          onChange={(event) => onChange({ fallingTiles: event.target.checked })}
        />
        <span>
          <span className="block font-extrabold">حالت کاشی‌های سقوط‌کننده</span>
          <span className="block text-sm leading-6 text-ink/70">
            کاشی‌ها سفید شروع می‌شوند و هر کاشی پس از ۳ ثانیه لرزش و قرمز شدن می‌افتد.
          </span>
        </span>
      </label>
    );
  }
  return <p className="text-center font-bold text-ink/70">این بازی تنظیمات خاصی ندارد.</p>;
}
