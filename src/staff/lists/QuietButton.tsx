import type { ComponentPropsWithRef } from 'react';
import { joinClasses } from '#ui/joinClasses.ts';

interface QuietButtonProps extends ComponentPropsWithRef<'button'> {
  /** The main one among its neighbours. */
  isMain?: boolean;
}

/** A small flat button for the staff's many secondary actions. */
export function QuietButton({ isMain = false, className, ...rest }: QuietButtonProps) {
  return (
    <button
      {...rest}
      type="button"
      className={joinClasses(
        'min-h-10 shrink-0 rounded-xl px-3 text-sm font-bold whitespace-nowrap disabled:opacity-45',
        isMain ? 'bg-ink text-white active:bg-ink/85' : 'bg-ink/10 active:bg-ink/20',
        className,
      )}
    />
  );
}
