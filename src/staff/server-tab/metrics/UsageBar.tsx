/*
 * Draws the usage tiles of the monitoring section: a coloured bar when a percentage is known, the
 * used size alone when there is no quota, and a plain text when nothing was measured. All three
 * share the same white box, so they line up in one grid.
 */
import { joinClasses } from '#ui/joinClasses.ts';

/**
 * The limits belong to the higher step: exactly 70 is amber and exactly 90 is red.
 */
const usageBarClass = (percent: number) =>
  percent >= 90 ? 'bg-[#e11d48]' : percent >= 70 ? 'bg-[#f0a818]' : 'bg-[#3fae38]';

interface UsageBarProps {
  label: string;
  percent: number;
  detail: string;
}

export function UsageBar({ label, percent, detail }: UsageBarProps) {
  // Bar width, colour and printed number all use the clamped value, so 104.2 gives a full red bar
  // labelled 100.0% and a negative figure an empty green one.
  const shown = Math.min(100, Math.max(0, percent));
  return (
    <div className="flex flex-col gap-2 rounded-2xl bg-white p-3.5">
      <p className="flex flex-wrap items-baseline justify-between gap-x-2">
        <span className="text-sm font-extrabold">{label}</span>
        <span dir="ltr" className="text-xs text-ink/70 tabular-nums">
          {detail}
        </span>
      </p>
      <div className="h-2.5 overflow-clip rounded-full bg-ink/10">
        <div
          className={joinClasses('h-full rounded-full', usageBarClass(shown))}
          style={{ width: `${shown}%` }}
        />
      </div>
      <span dir="ltr" className="text-left text-lg leading-none font-extrabold tabular-nums">
        {shown.toFixed(1)}%
      </span>
    </div>
  );
}

interface FtpUsageInfoProps {
  label: string;
  /**
   * Already formatted with its unit; it is printed as it stands.
   */
  usedLabel: string;
  path: string;
}

/** For a host that reports no quota. */
export function FtpUsageInfo({ label, usedLabel, path }: FtpUsageInfoProps) {
  return (
    <div className="flex flex-col gap-2 rounded-2xl bg-white p-3.5">
      <p className="flex flex-wrap items-baseline justify-between gap-x-2">
        <span className="text-sm font-extrabold">{label}</span>
        <span dir="ltr" className="text-xs break-all text-ink/70">
          {path}
        </span>
      </p>
      <span dir="ltr" className="text-left text-2xl leading-none font-extrabold tabular-nums">
        {usedLabel}
      </span>
      <span className="text-xs leading-5 text-ink/70">
        سقف فضا از پنل هاست خوانده نشد؛ فقط مصرف پوشهٔ Nuvaro نمایش داده می‌شود.
      </span>
    </div>
  );
}

/** In place of a bar whose figures the server could not measure. */
export function MissingUsage({ label, text }: { label: string; text: string }) {
  // The caller supplies the reason, which can be the server's own error text.
  return (
    <div className="flex flex-col gap-2 rounded-2xl bg-white p-3.5">
      <span className="text-sm font-extrabold">{label}</span>
      <span className="text-xs leading-5 text-ink/70">{text}</span>
    </div>
  );
}
