import type { ComponentPropsWithRef } from 'react';
import { joinClasses } from '#ui/joinClasses.ts';

/** A small flat button for the staff's many secondary actions. */
export function QuietButton({ className, ...rest }: ComponentPropsWithRef<'button'>) {
  return (
    <button
      {...rest}
      type="button"
      className={joinClasses(
        'min-h-10 shrink-0 rounded-xl bg-ink/10 px-3 text-sm font-bold whitespace-nowrap active:bg-ink/20 disabled:opacity-45',
        className,
      )}
    />
  );
}
