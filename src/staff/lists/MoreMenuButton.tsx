/*
 * An icon button that passes other button props, including a ref, through to the element.
 */
import type { ComponentPropsWithRef } from 'react';

interface MoreMenuButtonProps extends ComponentPropsWithRef<'button'> {
  label: string;
}

/** Three dots: opens a row's menu. */
export function MoreMenuButton({ label, className = '', ...rest }: MoreMenuButtonProps) {
  // The spread comes first so that the fixed `type` and `aria-label` win over passed ones;
  // `className` is added to the built-in classes instead of replacing them.
  return (
    <button
      {...rest}
      type="button"
      aria-label={label}
      className={`grid size-11 shrink-0 place-items-center rounded-xl text-ink active:bg-black/10 ${className}`}
    >
      <svg viewBox="0 0 24 24" className="size-6" fill="currentColor" aria-hidden="true">
        <circle cx="12" cy="5" r="2" />
        <circle cx="12" cy="12" r="2" />
        <circle cx="12" cy="19" r="2" />
      </svg>
    </button>
  );
}
