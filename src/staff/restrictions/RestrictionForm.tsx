/*
 * Renders the fields for the end and the reason of a restriction without keeping their values.
 * Typed dates and times pass through a mask, and each change goes to the owner, who hands the new
 * draft back.
 */
import { TextField } from '#ui/fields/TextField.tsx';
import { maskDateInput, maskTimeInput } from '#ui/fields/typedInput.ts';

/**
 * Texts as typed, which may be empty or half finished.
 */
export interface RestrictionDraft {
  date: string;
  time: string;
  reason: string;
}

interface RestrictionFormProps {
  draft: RestrictionDraft;
  /**
   * Gets only the field that changed, so the owner must merge it into the draft.
   */
  onChange: (change: Partial<RestrictionDraft>) => void;
}

/**
 * `as const` keeps the literal types, which plain strings would lose when spread into the fields.
 */
const digitsOnly = { size: 'sm', dir: 'ltr', inputMode: 'numeric', autoComplete: 'off' } as const;

export function RestrictionForm({ draft, onChange }: RestrictionFormProps) {
  return (
    <>
      <div className="grid grid-cols-2 gap-2">
        <TextField
          {...digitsOnly}
          label="تاریخ (شمسی)"
          placeholder="1406/03/01"
          value={draft.date}
          onChange={(event) => onChange({ date: maskDateInput(event.target.value) })}
        />
        <TextField
          {...digitsOnly}
          label="ساعت"
          placeholder="06:31"
          value={draft.time}
          onChange={(event) => onChange({ time: maskTimeInput(event.target.value) })}
        />
      </div>
      <TextField
        size="sm"
        multiline
        rows={4}
        label="دلیل"
        value={draft.reason}
        onChange={(event) => onChange({ reason: event.target.value })}
      />
    </>
  );
}
