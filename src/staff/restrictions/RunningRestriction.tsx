/*
 * Shows the end and the reason of a restriction that is in force, in the place where the form
 * would otherwise be.
 */
import { formatFaDate } from '#ui/text/dates.ts';
import type { RestrictionTexts } from './restrictionTexts.ts';

interface RunningRestrictionProps {
  /**
   * The dialog renders this only when there is an end.
   */
  end: string;
  /**
   * Null, undefined or nothing but blanks shows the standard reason of the scope instead.
   */
  reason: string | null | undefined;
  texts: RestrictionTexts;
}

export function RunningRestriction({ end, reason, texts }: RunningRestrictionProps) {
  return (
    <dl className="rounded-2xl border border-[#e6bf5a] bg-[#fff4d4] p-3 text-sm">
      <dt className="text-xs font-bold text-ink/70">پایان {texts.word}</dt>
      <dd className="font-extrabold">
        {formatFaDate(end, {
          year: 'numeric',
          month: '2-digit',
          day: '2-digit',
          hour: '2-digit',
          minute: '2-digit',
        })}
      </dd>
      <dt className="mt-2 text-xs font-bold text-ink/70">دلیل</dt>
      <dd className="leading-6 whitespace-pre-line">{reason?.trim() || texts.reason}</dd>
    </dl>
  );
}
