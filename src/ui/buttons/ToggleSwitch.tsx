/*
 * Draws an on/off switch that keeps no state: a click only reports the opposite of `checked`, and
 * the thumb moves once the parent passes the new value.
 */
import { joinClasses } from '../joinClasses.ts';

interface ToggleSwitchProps {
  checked: boolean;
  onChange: (checked: boolean) => void;
  disabled?: boolean;
  id?: string;
  'aria-label'?: string;
  'aria-labelledby'?: string;
}

/**
 * The track is 51 px wide with 2 px of padding on each side, so the thumb of 27 px has 20 px to
 * move, which is `translate-x-5`. The fixed `ltr` makes it start at the left on right-to-left
 * pages too.
 */
export function ToggleSwitch({ checked, onChange, disabled = false, id, ...label }: ToggleSwitchProps) {
  return (
    <button
      type="button"
      role="switch"
      id={id}
      aria-checked={checked}
      disabled={disabled}
      dir="ltr"
      onClick={() => onChange(!checked)}
      className={joinClasses(
        'hit-area relative h-[31px] w-[51px] shrink-0 rounded-full p-0.5 transition-colors duration-200 shadow-[inset_0_2px_4px_rgb(38_22_79/18%)] disabled:cursor-not-allowed disabled:opacity-55',
        checked ? 'bg-[#34c759]' : 'bg-[#e9e9ea]',
      )}
      {...label}
    >
      <span
        className={joinClasses(
          'block size-[27px] rounded-full bg-[linear-gradient(#fff,#eef1f6)] shadow-[0_2px_5px_rgb(38_22_79/35%)] transition-transform duration-200',
          checked && 'translate-x-5',
        )}
      />
    </button>
  );
}
