/*
 * Shows the server's run settings and the outcome of its configuration checks. The header sums the
 * checks up in chips, the tiles and the closing rows show settings, and the list between them
 * gives each check with its status, hint and value. The statuses come from the server and are only
 * counted and coloured here.
 */
import type { OpsCheck, SystemMetrics } from '#rules/records/staffServer.ts';
import { StaffChip } from '../../lists/StaffChip.tsx';
import { StaffCard } from '../StaffCard.tsx';
import { InfoRow } from './InfoRow.tsx';

/**
 * This map and the tones below need an entry for each status a check can have, or its chip would
 * lack a text or a colour.
 */
const checkStatusLabels = { ok: 'خوب', warn: 'هشدار', bad: 'مشکل' } as const;
const checkStatusTones = { ok: 'green', warn: 'amber', bad: 'rose' } as const;

/** How the server is set up, and what is wrong with it. */
export function OpsChecksCard({ metrics: { ops } }: { metrics: SystemMetrics }) {
  // A sample may come without this part, and then the whole card is left out.
  if (!ops) return null;
  const count = (status: OpsCheck['status']) => ops.checks.filter((check) => check.status === status).length;
  // Both chips can show together, while the green one needs both counts at zero. One ok and two
  // warn give a single amber chip with 2; an empty list of checks counts as all good.
  const [bad, warn] = [count('bad'), count('warn')];
  // The labels serve as list keys, so they must differ. The last tile is fixed text and not read
  // from the server.
  const tiles = [
    ['محیط', ops.nodeEnv],
    ['Listen', `${ops.host}:${ops.port}`],
    ['PID', String(ops.pid)],
    ['مدل اجرا', 'تک‌اینستنس · RAM'],
  ] as const;
  return (
    <StaffCard
      title="زیرساخت و تنظیمات"
      note="وضعیت env و فرض‌های اجرا — بدون نمایش secretها"
      action={
        <div className="flex shrink-0 gap-1">
          {bad > 0 && <StaffChip text={`${bad} مشکل`} tone="rose" />}
          {warn > 0 && <StaffChip text={`${warn} هشدار`} tone="amber" />}
          {bad + warn === 0 && <StaffChip text="همه خوب" tone="green" />}
        </div>
      }
    >
      <dl className="grid grid-cols-2 gap-2 sm:grid-cols-4">
        {tiles.map(([label, value]) => (
          <div key={label} className="min-w-0 rounded-xl bg-ink/5 px-3 py-2">
            <dt className="text-xs text-ink/70">{label}</dt>
            <dd className="truncate text-sm font-extrabold">
              <bdi>{value}</bdi>
            </dd>
          </div>
        ))}
      </dl>
      <ul className="flex flex-col">
        {ops.checks.map(({ hint, key, label, status, value }) => (
          <li key={key} className="border-b border-ink/10 py-2.5 first:pt-0 last:border-none last:pb-0">
            <p className="flex items-center justify-between gap-2 text-sm font-extrabold">
              {label}
              <StaffChip text={checkStatusLabels[status]} tone={checkStatusTones[status]} />
            </p>
            {hint && <p className="mt-0.5 text-xs leading-5 text-ink/70">{hint}</p>}
            <p dir="ltr" className="mt-1 text-left text-xs font-medium break-all text-ink/80">
              {value}
            </p>
          </li>
        ))}
      </ul>
      <dl className="border-t border-ink/10">
        <InfoRow label="cwd" value={ops.cwd} />
        <InfoRow
          label="هاست دانلود"
          value={`${ops.downloadHostPublicBaseUrl} → ${ops.downloadHostFtpHost}`}
        />
      </dl>
    </StaffCard>
  );
}
