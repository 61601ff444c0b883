/*
 * Says that a list failed to load, announced to screen readers through the alert role, and lets
 * the caller's `onRetry` try again.
 */
import { QuietButton } from '../../lists/QuietButton.tsx';

export function ListRetryNotice({ onRetry }: { onRetry: () => void }) {
  return (
    <div className="flex items-center justify-between gap-2 rounded-2xl bg-white/80 p-3">
      <p role="alert" className="text-sm font-bold">
        بارگیری فهرست انجام نشد.
      </p>
      <QuietButton onClick={onRetry}>تلاش دوباره</QuietButton>
    </div>
  );
}
