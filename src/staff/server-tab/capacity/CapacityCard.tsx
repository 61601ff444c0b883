/*
 * Shows how many users the server might carry in each kind of load, with the limiting resource and
 * the assumptions behind every number. The figures come from estimateServerCapacity, and this card
 * only lays them out. Ranges and assumptions are set left to right inside the Persian page, so
 * that their numbers and dashes keep their order.
 */
import type { SystemMetrics } from '#rules/records/staffServer.ts';
import { StaffChip } from '../../lists/StaffChip.tsx';
import { StaffCard } from '../StaffCard.tsx';
import { estimateServerCapacity, formatUsersRange } from './estimate.ts';

/**
 * The keys are the Bottleneck values, including the Persian one for a mix of both. A new value
 * there needs a tone here, or the lookup below gives undefined.
 */
const bottleneckTones = { CPU: 'amber', RAM: 'blue', ترکیبی: 'grey' } as const;

export function CapacityCard({ metrics }: { metrics: SystemMetrics }) {
  // The result depends only on the processor count and total memory, not on current usage, so a
  // busy server gets the same estimate as an idle one of the same size.
  const { hardwareNote, scenarios } = estimateServerCapacity(metrics);
  return (
    <StaffCard
      title="تخمین کشش سرور"
      note="حدس مهندسی بر اساس سخت‌افزار ثابت سرور (CPU/RAM) — جایگزین لودتست نیست. چون سخت‌افزار عوض نمی‌شود، یک‌بار در این نشست محاسبه می‌شود."
    >
      <p dir="ltr" className="text-left text-xs font-medium text-ink/70">
        {hardwareNote}
      </p>
      <ul className="flex flex-col">
        {scenarios.map((scenario) => (
          <li key={scenario.id} className="border-t border-ink/10 py-3 last:pb-0">
            <div className="flex items-start justify-between gap-3">
              <div className="min-w-0">
                <h3 className="text-sm font-extrabold">{scenario.title}</h3>
                <StaffChip
                  text={`گلوگاه: ${scenario.bottleneck}`}
                  tone={bottleneckTones[scenario.bottleneck]}
                  className="mt-1 inline-block"
                />
              </div>
              <p className="shrink-0 text-end">
                <span dir="ltr" className="block text-lg leading-6 font-extrabold tabular-nums">
                  {formatUsersRange(scenario)}
                </span>
                <span className="block text-xs text-ink/70">{scenario.unit}</span>
              </p>
            </div>
            <p className="mt-1 text-xs leading-5 text-ink/70">{scenario.description}</p>
            <p dir="ltr" className="mt-1.5 flex flex-wrap gap-1">
              {scenario.assumptions.map((text) => (
                <StaffChip key={text} text={text} tone="grey" />
              ))}
            </p>
          </li>
        ))}
      </ul>
      <p className="rounded-xl bg-ink/5 p-3 text-xs leading-5 text-ink/75">
        اگر همزمان چند سناریو مخلوط باشند، عدد پایین‌تر را ملاک بگذارید. ویس دیگر صدا را از سرور رد نمی‌کند؛
        محدودیتش همان لابی/بازی است نه تعداد گوینده.
      </p>
    </StaffCard>
  );
}
