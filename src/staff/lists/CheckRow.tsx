/**
 * Checkbox rows whose state is held by the parent: a row shows `checked` and reports the wanted
 * value. The list form reports only the key that changed, such as `{ a: true }`, so the owner must
 * merge it into the held record rather than replace that record.
 */
interface CheckRowProps {
  label: string;
  checked: boolean;
  disabled?: boolean;
  onChange: (checked: boolean) => void;
}

export function CheckRow({ label, checked, disabled, onChange }: CheckRowProps) {
  return (
    <label className="flex min-h-11 cursor-pointer items-center gap-3 rounded-xl bg-white/70 px-3 font-bold">
      <input
        type="checkbox"
        className="size-5 shrink-0 accent-deep"
        checked={checked}
        disabled={disabled}
        onChange={(event) => onChange(event.target.checked)}
      />
      {label}
    </label>
  );
}

interface CheckRowsProps<Key extends string> {
  options: readonly { key: Key; label: string }[];
  checked: Record<Key, boolean>;
  onChange: (change: { [key: string]: boolean }) => void;
}

/**
 * Keys must be unique among the options, since each serves as the React key and as the field that
 * is changed.
 */
export const CheckRows = <Key extends string>({ options, checked, onChange }: CheckRowsProps<Key>) =>
  options.map(({ key, label }) => (
    <CheckRow
      key={key}
      label={label}
      checked={checked[key]}
      onChange={(isChecked) => onChange({ [key]: isChecked })}
    />
  ));
