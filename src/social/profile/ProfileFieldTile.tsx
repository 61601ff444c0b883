import type { ReactNode } from 'react';
import { joinClasses } from '#ui/joinClasses.ts';

interface ProfileFieldTileProps {
  label: string;
  /** An empty or blank text is shown as a dash. */
  value: ReactNode;
  className?: string;
}

/** A row of a description list: place it in a `dl`. */
export function ProfileFieldTile({ label, value, className }: ProfileFieldTileProps) {
  const isEmpty = value === null || value === undefined || (typeof value === 'string' && !value.trim());
  return (
    <div className={joinClasses('min-w-0 rounded-2xl bg-white/70 px-3.5 py-2', className)}>
      <dt className="text-xs font-bold text-ink/70">{label}</dt>
      <dd dir="auto" className="text-right leading-6 font-extrabold whitespace-pre-line wrap-anywhere">
        {isEmpty ? '—' : value}
      </dd>
    </div>
  );
}
