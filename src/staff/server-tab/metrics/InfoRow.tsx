/**
 * Draws one label and value pair as dt and dd, so it has to stand inside a dl element.
 */
interface InfoRowProps {
  label: string;
  value: string;
}

export function InfoRow({ label, value }: InfoRowProps) {
  return (
    <div className="flex items-baseline justify-between gap-4 border-b border-ink/10 py-2 text-sm last:border-none">
      <dt className="shrink-0 text-ink/70">{label}</dt>
      <dd dir="ltr" className="min-w-0 text-left font-bold break-all">
        {value}
      </dd>
    </div>
  );
}
