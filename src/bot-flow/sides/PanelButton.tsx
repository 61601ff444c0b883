import type { ComponentPropsWithRef } from 'react';
import { joinClasses } from '#ui/joinClasses.ts';

interface PanelButtonProps extends ComponentPropsWithRef<'button'> {
  /** The main one among its neighbours. */
  isMain?: boolean;
}

/** A flat button on the editor's dark panels. */
export const PanelButton = ({ isMain = false, className, ...rest }: PanelButtonProps) => (
  <button
    {...rest}
    type="button"
    className={joinClasses(
      'min-h-9 rounded-lg px-2 font-bold text-xs md:px-3 md:text-sm text-white aria-expanded:bg-white/30 disabled:opacity-45',
      isMain ? 'bg-emerald-600 hover:bg-emerald-500' : 'bg-white/10 hover:bg-white/20',
      className,
    )}
  />
);
