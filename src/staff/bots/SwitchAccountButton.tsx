/*
 * Renders an icon-only button whose label serves as both accessible name and tooltip.
 */
import type { ComponentPropsWithRef } from 'react';

interface SwitchAccountButtonProps extends ComponentPropsWithRef<'button'> {
  label: string;
}

/** Two opposite arrows: acts through another account. */
export function SwitchAccountButton({ label, ...rest }: SwitchAccountButtonProps) {
  // Caller props are spread first, so the type, label and classes set here win, while onClick and
  // disabled still pass through.
  return (
    <button
      {...rest}
      type="button"
      aria-label={label}
      title={label}
      className="grid size-11 shrink-0 place-items-center rounded-xl text-deep active:bg-black/10 disabled:opacity-40"
    >
      <svg viewBox="0 0 24 24" className="size-6" fill="none" stroke="currentColor" aria-hidden="true">
        <path
          d="M4 8.5h15M15 4.5l4 4-4 4M20 15.5H5M9 11.5l-4 4 4 4"
          strokeWidth="2.2"
          strokeLinecap="round"
          strokeLinejoin="round"
        />
      </svg>
    </button>
  );
}
