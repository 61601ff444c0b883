/*
 * A labelled number field that holds a draft while it has the focus and hands over a number on
 * blur. The draft is null outside editing, and then the field follows the value from its props.
 */
import { useState } from 'react';
import { useTypedNumber } from '#ui/fields/typedNumber.ts';

interface PropertyNumberFieldProps {
  title: string;
  value: number;
  min?: number | undefined;
  max?: number | undefined;
  step?: number;
  /** Called when the field gets the focus. */
  pause: () => void;
  commit: (value: number) => void;
}

/** A number that is committed when the field loses the focus; values out of range are dropped. */
export function PropertyNumberField(props: PropertyNumberFieldProps) {
  const { title, value, min, max, step = 0.05, pause, commit } = props;
  // Rounds to three decimals and drops trailing zeros: 1.50049 becomes 1.5.
  const shown = String(Number(value.toFixed(3)));
  const [typed, setTyped] = useState<string | null>(null);
  const isTyping = typed !== null && typed !== shown;
  const typing = useTypedNumber({ value: typed ?? shown, min, max, step, onChange: setTyped });
  const onBlur = () => {
    // Blank text must become NaN, because Number of an empty string is 0 and would be committed as
    // a real value.
    const wanted = typed?.trim() ? Number(typed) : Number.NaN;
    const isInRange =
      wanted >= (min ?? Number.NEGATIVE_INFINITY) && wanted <= (max ?? Number.POSITIVE_INFINITY);
    // Comparing with the rounded text means that visiting a field with 0.12345, shown as 0.123,
    // doesn't overwrite the finer value.
    if (Number.isFinite(wanted) && wanted !== Number(shown) && isInRange) commit(wanted);
    setTyped(null);
    typing.onBlur();
  };
  return (
    <label className="number-field">
      <span>{title}</span>
      <input
        {...typing}
        data-typing={isTyping}
        onFocus={() => {
          pause();
          setTyped(shown);
        }}
        onBlur={onBlur}
        onKeyDown={(event) => {
          // Enter commits by leaving the field, so there is a single path through onBlur.
          if (event.key === 'Enter') event.currentTarget.blur();
          else typing.onKeyDown(event);
        }}
      />
    </label>
  );
}
