/*
 * Draws a spinning ring whose size and border width come from `className`.
 */
import { joinClasses } from '#ui/joinClasses.ts';

export const Spinner = ({ className }: { className: string }) => (
  <span className={joinClasses('animate-spin rounded-full border-white/30 border-t-white', className)} />
);
